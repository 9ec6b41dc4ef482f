// A unit's eye: a sphere around it, of which only a sector ahead counts, and only what no wall hides.
#pragma once

#include "game/ai/area_trigger.h"

class SphereCollider;

// The points of a body that one may aim at; without any, its own place.
class HitMarker : public Component {
 public:
  std::vector<Ref<SceneObject>> _markers;  // set by the template
  const std::vector<Ref<SceneObject>>& Markers() const { return _markers; }
  SceneObject* GetRandomMarker() const;  // or none

 protected:
  void WhenStarted() override;
};

class ViewAreaTrigger : public AreaTrigger {
 public:
  float _sectorAngle = 0, _baseAngleOffset = 0;  // degrees: its width, and its middle from the unit's heading
  Event<Ref<SceneObject>> OnViewTriggerEnterEvent, OnViewTriggerExitEvent;  // seen, and no longer

  SceneObject* GetEnemy();                       // of those who are seen, the first that came near
  bool Contains(const SceneObject& item) const;  // as it was seen last
  bool IsVisible(const SceneObject& item) const;
  bool IsInsideSector(const SceneObject& item) const;

  // Whom the unit attacks, and the points of his body that it sees.
  SceneObject* CurrentItem() const { return _currentItem.Get(); }
  void SetCurrentItem(SceneObject* item);
  const std::vector<Ref<SceneObject>>& CurrentVisibleMarkers() const { return visibleMarkers_; }

  void SetBaseLayer(int layer);  // the unit's own, which hides nothing; before this it sees nobody
  void SetRadius(float radius);  // metres
  void SetAngle(float angle) { _sectorAngle = angle; }
  void UpdateTargets();  // everybody inside enters anew
  void ForgetItems() { _items.clear(); }

 protected:
  void WhenCreated() override;
  void WhenTriggerLeft(Collider& other) override;
  void OnUpdate() override;
  bool IsTriggerItem(SceneObject& item) override;

 private:
  bool IsIntersectCollider(Vec3 from, Vec3 direction) const;  // somebody who counts is the first on the line
  void CheckHitMarkers();

  Ref<SphereCollider> _radiusCollider;
  LayerMask _layerMask = 0;
  Items _itemsInSector, VisibleItems;  // now, and as was told last
  Ref<SceneObject> _currentItem;
  std::vector<Ref<SceneObject>> visibleMarkers_;
};
