// Volumes that keep a list of the objects inside them. Units also use one to see (view_area_trigger.h).
#pragma once

#include "engine/base/event.h"
#include "engine/physics/layers.h"
#include "engine/scene/scene_object.h"

// Every tenth of a second, removes objects that have been destroyed or deactivated, or whose layer has
// changed.
class AreaTrigger : public Component {
 public:
  using Items = std::vector<Ref<SceneObject>>;  // sorted by when they entered

  std::vector<std::string> layersName;          // only colliders on these layers count
  Event<Ref<SceneObject>> OnTriggerEnterEvent;  // only raised for objects that IsTriggerItem accepts
  Event<Ref<SceneObject>> OnTriggerExitEvent;   // null if the object has been destroyed

  const Items& AllItems() const { return _items; }
  bool IsEmpty() const { return _items.empty(); }
  SceneObject& baseTransform() const;  // the body that it belongs to, or else its own object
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
  virtual void OnUpdate() {}  // called every tenth of a second
  virtual bool IsTriggerItem(SceneObject&) { return true; }

  Items _items;

 private:
  bool IsGone(const Ref<SceneObject>& item) const;

  Items _ignorItems;
  Ref<SceneObject> _baseTransform;
  double _nextUpdate = 0;
};

// Returns the objects inside it one by one.
class PickUpAreaTrigger : public AreaTrigger {
 public:
  SceneObject* Pop();  // the last one that entered, or null
};

// Destroys the first object that enters, and itself.
class DestroyTrigger : public AreaTrigger {
 protected:
  void WhenEnabled() override;

 private:
  void EndBoth(Ref<SceneObject> item);
};
