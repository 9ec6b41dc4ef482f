// What a unit sees: objects in a sphere around it, but only within a sector, and not behind walls.
#pragma once

#include "game/match/ai/area_trigger.h"

class SphereCollider;

// The points of a body that others can aim at. Without any, they aim at the object's own position.
class HitMarker : public Component {
 public:
  std::vector<Ref<SceneObject>> _markers;  // set by the template
  const std::vector<Ref<SceneObject>>& Markers() const { return _markers; }
  SceneObject* GetRandomMarker() const;  // null without any

 protected:
  void WhenStarted() override;
};

class ViewAreaTrigger : public AreaTrigger {
 public:
  // Degrees: the width of the sector, and its middle relative to the unit's heading.
  float _sectorAngle = 0, _baseAngleOffset = 0;
  // Raised when an object becomes visible, and when it is hidden again.
  Event<Ref<SceneObject>> OnViewTriggerEnterEvent, OnViewTriggerExitEvent;

  SceneObject* GetEnemy();                       // the first of the visible objects that entered
  bool Contains(const SceneObject& item) const;  // true if the object was visible at the last check
  bool IsVisible(const SceneObject& item) const;
  bool IsInsideSector(const SceneObject& item) const;

  // The unit's target, and the visible points of its body.
  SceneObject* CurrentItem() const { return _currentItem.Get(); }
  void SetCurrentItem(SceneObject* item);
  const std::vector<Ref<SceneObject>>& CurrentVisibleMarkers() const { return visibleMarkers_; }

  // The unit's own layer, which never blocks its view. It sees nothing before this is set.
  void SetBaseLayer(int layer);
  void SetRadius(float radius);  // metres
  void SetAngle(float angle) { _sectorAngle = angle; }
  void UpdateTargets();  // makes all objects inside enter again
  void ForgetItems() { _items.clear(); }

 protected:
  void WhenCreated() override;
  void WhenTriggerLeft(Collider& other) override;
  void OnUpdate() override;
  bool IsTriggerItem(SceneObject& item) override;

 private:
  bool IsIntersectCollider(Vec3 from, Vec3 direction) const;  // the first hit has an accepted layer
  void CheckHitMarkers();

  Ref<SphereCollider> _radiusCollider;
  LayerMask _layerMask = 0;
  Items _itemsInSector, VisibleItems;  // current, and as last reported
  Ref<SceneObject> _currentItem;
  std::vector<Ref<SceneObject>> visibleMarkers_;
};
