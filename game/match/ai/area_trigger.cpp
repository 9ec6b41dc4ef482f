/*
 * Keeps _items in step with what is inside a volume. Physics callbacks add and remove objects as
 * they enter and leave, and a timed sweep in EachFrame removes those that no longer qualify. The
 * derived triggers build on this, one by taking objects from the list and the other by listening
 * to the enter event.
 */
#include "game/match/ai/area_trigger.h"

#include "engine/physics/colliders.h"
#include "engine/scene/find.h"
#include "engine/time/time.h"

namespace {

constexpr double kLookEvery = 0.1;  // seconds

bool Contains(const AreaTrigger::Items& items, const Ref<SceneObject>& item) {
  return std::ranges::find(items, item) != items.end();
}

}

SceneObject& AreaTrigger::baseTransform() const {
  return _baseTransform ? *_baseTransform : Owner();
}
void AreaTrigger::AddIgnorObject(SceneObject& object) {
  if (!Contains(_ignorItems, &object)) _ignorItems.push_back(&object);
}

void AreaTrigger::RemoveLayer(const std::string& name) {
  std::erase(layersName, name);
}
bool AreaTrigger::IsCorrectLayer(int layer) const {
  return std::ranges::find(layersName, Physics::LayerName(layer)) != layersName.end();
}
LayerMask AreaTrigger::GetLayerMask() const {
  LayerMask mask = 0;
  for (const std::string& name : layersName) mask |= LayerBit(Physics::Layer(name));
  return mask;
}

void AreaTrigger::WhenCreated() {
  Owner().layer = Physics::Layer("Area");
  // With an empty list IsCorrectLayer rejects everything, so nothing is recorded until a layer is
  // added.
  if (layersName.empty()) Log::Warning("AreaTrigger: does not have layer attribute");
  _nextUpdate = Time::Now() + kLookEvery;
}

void AreaTrigger::WhenTriggerEntered(Collider& other) {
  SceneObject& item = other.Owner();
  if (Contains(_ignorItems, &item) || !IsCorrectLayer(item.layer)) return;
  // Several colliders can have the same owner, which must be listed only once.
  if (!Contains(_items, &item)) _items.push_back(&item);
  if (IsTriggerItem(item)) OnTriggerEnterEvent.Raise(&item);
}
void AreaTrigger::WhenTriggerLeft(Collider& other) {
  SceneObject& item = other.Owner();
  // An object whose layer has changed is left to the sweep. If nothing was erased, the sweep or
  // Pop has already removed the object, and no second exit event may follow.
  if (!IsCorrectLayer(item.layer) || std::erase(_items, &item) == 0) return;
  if (IsTriggerItem(item)) OnTriggerExitEvent.Raise(&item);
}

void AreaTrigger::EachFrame() {
  if (Time::Now() <= _nextUpdate) return;
  // Goes through a copy, because the erasing and the event's listeners can change _items. The
  // result of the erase is checked again for objects that a listener has removed meanwhile.
  const Items before = _items;
  for (const Ref<SceneObject>& item : before) {
    if (IsGone(item) && std::erase(_items, item) > 0) OnTriggerExitEvent.Raise(item);
  }
  OnUpdate();
  _nextUpdate = Time::Now() + kLookEvery;
}
bool AreaTrigger::IsGone(const Ref<SceneObject>& item) const {
  if (!item || !item->ActiveSelf() || !IsCorrectLayer(item->layer)) return true;
  const auto* shape = item->Get<Collider>();
  return !shape || !shape->Enabled();
}

SceneObject* PickUpAreaTrigger::Pop() {
  if (_items.empty()) return nullptr;
  // Copied before pop_back destroys the element. No exit event is raised for an object taken this
  // way.
  const Ref<SceneObject> last = _items.back();
  _items.pop_back();
  return last.Get();
}

void DestroyTrigger::WhenEnabled() {
  // Hears the base class's own event, so the checks for layers and ignored objects have already
  // been passed.
  OnTriggerEnterEvent.Hear(this, &DestroyTrigger::EndBoth);
}
void DestroyTrigger::EndBoth(Ref<SceneObject> item) {
  Destroy(item.Get());
  Destroy(&Owner());
}
