// Volumes that know who is inside them, the senses of units among them (view_area_trigger.h).
#pragma once

#include "engine/base/event.h"
#include "engine/physics/layers.h"
#include "engine/scene/scene_object.h"

// Every tenth of a second it looks for those who have ended, were hidden or have changed their layer.
class AreaTrigger : public Component {
 public:
  using Items = std::vector<Ref<SceneObject>>;  // in the order in which they came

  std::vector<std::string> layersName;          // whose colliders count
  Event<Ref<SceneObject>> OnTriggerEnterEvent;  // for those who pass IsTriggerItem
  Event<Ref<SceneObject>> OnTriggerExitEvent;   // the reference may be empty by then

  const Items& AllItems() const { return _items; }
  bool IsEmpty() const { return _items.empty(); }
  SceneObject& baseTransform() const;  // the body that it belongs to, else its own object
  void SetBaseTransform(SceneObject* body) { _baseTransform = body; }
  void AddIgnorObject(SceneObject& object);

  void ClearLayer() { layersName.clear(); }
  void AddLayer(const std::string& name) { layersName.push_back(name); }
  void RemoveLayer(const std::string& name);
  bool IsCorrectLayer(int layer) const;
  LayerMask GetLayerMask() const;

 protected:
  void WhenCreated() override;
  void EachFrame() override;
  void WhenTriggerEntered(Collider& other) override;
  void WhenTriggerLeft(Collider& other) override;
  virtual void OnUpdate() {}  // with each look
  virtual bool IsTriggerItem(SceneObject&) { return true; }

  Items _items;

 private:
  bool IsGone(const Ref<SceneObject>& item) const;

  Items _ignorItems;
  Ref<SceneObject> _baseTransform;
  double _nextUpdate = 0;
};

// Hands out what lies in it.
class PickUpAreaTrigger : public AreaTrigger {
 public:
  SceneObject* Pop();  // the last one that came, or none
};

// Ends whoever enters, and itself.
class DestroyTrigger : public AreaTrigger {
 protected:
  void WhenEnabled() override;

 private:
  void EndBoth(Ref<SceneObject> item);
};
