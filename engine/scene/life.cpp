/*
 * Decides which objects and components are active, runs their hooks, and ends and frees them. A
 * change in the tree first updates the active_ flags of a whole branch and then runs the hooks
 * that follow from them: Create for WhenCreated, Refresh for enabling or disabling. Enabled
 * components wait in a start list; StartDue moves them to the lists for the per-frame hooks they
 * have. Destroy only queues an object, EndDue runs its last hooks and empties its Refs, and
 * FreeEnded releases the memory, so pointers held by a running loop stay usable until then.
 */
#include "engine/scene/life.h"

#include "engine/base/log.h"
#include "engine/scene/frame_list.h"
#include "engine/time/routine_runner.h"
#include "engine/time/time.h"

struct Life::World {
  Objects sceneRoots, persistentRoots;
  bool buildingScene = false;

  std::uint64_t lastTurn = 0;
  FrameList starting;  // enabled, but not started yet
  FrameList physicsStep, frame, afterFrame;

  struct Delayed {
    Ref<Object> object;
    double moment;
  };
  std::vector<Delayed> delayedEnds;
  std::vector<Ref<Object>> dueEnds;
  std::vector<std::unique_ptr<Component>> endedComponents;
  std::vector<std::unique_ptr<SceneObject>> endedObjects;
};

Life::World& Life::TheWorld() {
  static World& world = *new World;  // never destroyed, because the game's static objects may still use it
  return world;
}
Life::Objects& Life::SceneRoots() {
  return TheWorld().sceneRoots;
}
Life::Objects& Life::PersistentRoots() {
  return TheWorld().persistentRoots;
}

// Activating and deactivating.

SceneObject& Life::Make(std::string name, SceneObject* parent, bool building) {
  auto* object = new SceneObject(std::move(name), parent);
  object->building_ = building;
  // A root made while a scene is built stays inactive until ActivateScene; for a child, its parent
  // decides.
  object->awaited_ = TheWorld().buildingScene;
  object->Siblings().push_back(object);
  object->active_ = ShouldBeActive(*object);
  // The parent has already passed its children to FreeLater, so a later one must be handed over
  // here or it would leak.
  if (parent && HasEnded(*parent)) FreeLater(*object);
  return *object;
}

void Life::ActivateBuilt(SceneObject& object) {
  object.building_ = false;
  Refresh(object);
}

// A parent's active_ already includes everything above it, so one level is enough. awaited_ counts
// only for roots.
bool Life::ShouldBeActive(const SceneObject& object) {
  return object.activeSelf_ && !object.building_ && !object.leaving_ &&
         (object.parent_ ? object.parent_->active_ : !object.awaited_);
}

void Life::Refresh(SceneObject& object) {
  const bool active = ShouldBeActive(object);
  if (active == object.active_) return;
  // The flags of the whole branch change before the first hook runs, so hooks don't see it half
  // activated.
  SetActiveBelow(object, active);
  RunHooksBelow({&object});
}

void Life::SetActiveBelow(SceneObject& object, bool active) {
  object.active_ = active;
  for (SceneObject* child : object.children_) SetActiveBelow(*child, ShouldBeActive(*child));
}

Life::Components Life::ComponentsBelow(const Objects& tops) {
  Components found;
  const auto collect = [&](const auto& self, const SceneObject& object) -> void {
    found.insert(found.end(), object.components_.begin(), object.components_.end());
    for (const SceneObject* child : object.children_) self(self, *child);
  };
  for (const SceneObject* top : tops) collect(collect, *top);
  return found;
}

// Runs the hooks that result from changed activity flags. Hooks may change the tree. Anything that they add
// or activate has already run its own hooks, so each component's state is checked again when its turn comes.
void Life::RunHooksBelow(const Objects& tops) {
  // Two passes, so that a WhenEnabled run from here finds the other components of the branch
  // already created. The list is collected beforehand, and its pointers stay valid because ended
  // components are only freed in FreeEnded.
  const Components components = ComponentsBelow(tops);
  for (Component* component : components) Create(*component);
  for (Component* component : components) Refresh(*component);
  for (const SceneObject* top : tops) RoutineRunner::StopHiddenBelow(*top);
}

void Life::Create(Component& component) {
  if (component.created_ || component.leaving_ || !component.owner_->active_) return;
  component.created_ = component.creating_ = true;
  Guarded(&component, [&] { component.WhenCreated(); });
  component.creating_ = false;
}

void Life::Refresh(Component& component) {
  // If WhenCreated calls SetEnabled, this returns early; the Refresh after Create then applies the
  // final state.
  if (!component.created_ || component.creating_) return;
  const bool awake = component.enabled_ && !component.leaving_ && component.owner_->active_;
  // awake_ holds what the hooks were last told, so WhenEnabled and WhenDisabled alternate however
  // often this is called.
  if (awake == component.awake_) return;
  awake ? Enable(component) : Disable(component);
}

void Life::Enable(Component& component) {
  component.awake_ = true;
  // Turns only rise, so a component that is enabled again goes behind the others. With turns 1, 2
  // and 3, disabling and enabling the first gives it 4.
  component.turn_ = ++TheWorld().lastTurn;
  if (component.started_) {
    EnterLists(component);
  } else {
    TheWorld().starting.Add(component.turn_, component);
  }
  // Runs after the component is listed, so a hook that disables it again finds the entry to
  // remove.
  Guarded(&component, [&] { component.WhenEnabled(); });
}

void Life::Disable(Component& component) {
  World& world = TheWorld();
  component.awake_ = false;
  for (FrameList* list : {&world.starting, &world.physicsStep, &world.frame, &world.afterFrame})
    list->Remove(component.turn_);
  Guarded(&component, [&] { component.WhenDisabled(); });
}

void Life::EnterLists(Component& component) {
  World& world = TheWorld();
  if (component.frameHooks_ & kEachPhysicsStep) world.physicsStep.Add(component.turn_, component);
  if (component.frameHooks_ & kEachFrame) world.frame.Add(component.turn_, component);
  if (component.frameHooks_ & kAfterFrame) world.afterFrame.Add(component.turn_, component);
}

void Life::Added(Component& component) {
  if (HasEnded(*component.owner_)) return FreeLater(component);
  component.MarkEnding(component.owner_->Ending());
  Create(component);
  Refresh(component);
}

void Life::Moved(SceneObject& object) {
  if (object.parent_ && HasEnded(*object.parent_)) return End(object);
  if (!object.destroyed_) object.leaving_ = false;  // it may have left a scene that is being destroyed
  // An object that is already active isn't held back when it becomes a root during the building of
  // a scene.
  object.awaited_ = TheWorld().buildingScene && !object.active_;
  MarkEnding(object, object.parent_ && object.parent_->Ending());
  Refresh(object);
}

// Hooks of all components.

void Life::StartDue() {
  // Empty also reaches components added during the loop, so those enabled by a WhenStarted hook
  // start in this call, too.
  TheWorld().starting.Empty([](Component& component) {
    // Set before the hook, so a component that disables and enables itself in WhenStarted goes
    // straight to the frame lists and doesn't start twice.
    component.started_ = true;
    EnterLists(component);
    Guarded(&component, [&] { component.WhenStarted(); });
  });
}
void Life::EachPhysicsStep() {
  TheWorld().physicsStep.Walk(
      [](Component& component) { Guarded(&component, [&] { component.EachPhysicsStep(); }); });
}
void Life::EachFrame() {
  TheWorld().frame.Walk([](Component& component) { Guarded(&component, [&] { component.EachFrame(); }); });
}
void Life::AfterFrame() {
  TheWorld().afterFrame.Walk(
      [](Component& component) { Guarded(&component, [&] { component.AfterFrame(); }); });
}

template <class Tell>
void Life::TellAll(Tell tell) {
  Components components = ComponentsBelow(SceneRoots());
  const Components persistent = ComponentsBelow(PersistentRoots());
  components.insert(components.end(), persistent.begin(), persistent.end());
  for (Component* component : components) {
    if (!component->created_ || component->leaving_ || !component->owner_->active_) continue;
    Guarded(component, [&] { tell(*component); });
  }
}
void Life::TellPaused(bool paused) {
  TellAll([paused](Component& component) { component.WhenPaused(paused); });
}
void Life::TellQuitting() {
  TellAll([](Component& component) { component.WhenQuitting(); });
}

// Scenes.

void Life::BuildScene(const std::function<void()>& build) {
  TheWorld().buildingScene = true;
  Guarded(nullptr, build);
  TheWorld().buildingScene = false;
}

void Life::ActivateScene() {
  Objects built;
  // A new object may have been kept across scenes while the scene was built, so the persistent
  // roots are searched, too.
  for (const Objects* roots : {&SceneRoots(), &PersistentRoots()}) {
    std::copy_if(roots->begin(), roots->end(), std::back_inserter(built),
                 [](const SceneObject* root) { return root->awaited_; });
  }
  for (SceneObject* root : built) {
    root->awaited_ = false;
    // All roots get their flags before any of the hooks below run, so the first object's hooks can
    // already find the last object.
    SetActiveBelow(*root, ShouldBeActive(*root));
  }
  RunHooksBelow(built);
}

void Life::Keep(SceneObject& root) {
  if (root.persistent_ || HasEnded(root)) return;
  std::erase(root.Siblings(), &root);
  root.persistent_ = true;
  root.Siblings().push_back(&root);
  Moved(root);
}

void Life::EndScene() {
  EndAll(SceneRoots());
}
void Life::EndPersistent() {
  EndAll(PersistentRoots());
}

// Disables all components first, while all objects still exist, then destroys the objects. Repeats this if
// hooks have created new roots. Singletons that make themselves persistent are no longer in the list then.
void Life::EndAll(Objects& roots) {
  constexpr int kMostTurns = 8;  // a limit, in case hooks create a new object each time
  for (int turn = 0; turn < kMostTurns && !roots.empty(); ++turn) {
    const Objects leaving = roots;
    for (SceneObject* root : leaving) {
      root->leaving_ = true;
      SetActiveBelow(*root, false);
    }
    RunHooksBelow(leaving);
    for (SceneObject* root : leaving) {
      if (root->leaving_) End(*root);  // unless a hook has moved it to an object that stays
    }
  }
}

// Destroying.

void Life::Destroy(SceneObject& object) {
  if (object.destroyed_) return;
  object.destroyed_ = true;
  MarkEnding(object, false);
  // Stored as a Ref, so if something else ends the object first, EndDue finds it empty and skips
  // it.
  TheWorld().dueEnds.push_back(&object);
}
void Life::Destroy(Component& component) {
  if (component.destroyed_) return;
  component.destroyed_ = true;
  component.MarkEnding();
  TheWorld().dueEnds.push_back(&component);
}
void Life::DestroyLater(Object& object, float seconds) {
  TheWorld().delayedEnds.push_back({&object, Time::Now() + seconds});
}

void Life::MarkEnding(SceneObject& object, bool parentEnds) {
  // Also clears the mark: a child moved out of an ending branch is no longer ending unless Destroy
  // was called on it.
  const bool ending = parentEnds || object.destroyed_;
  object.MarkEnding(ending);
  for (Component* component : object.components_) component->MarkEnding(ending || component->destroyed_);
  for (SceneObject* child : object.children_) MarkEnding(*child, ending);
}

void Life::EndDue() {
  World& world = TheWorld();
  std::erase_if(world.delayedEnds, [](const World::Delayed& delayed) {
    // Destroying after 2.5 seconds at time 10 gives a moment of 12.5. Before that, the entry is
    // dropped only if its object is already gone; afterwards Destroy adds it to dueEnds, which the
    // loop below handles in the same call.
    if (!Time::Reached(delayed.moment)) return !delayed.object;
    if (auto* object = dynamic_cast<SceneObject*>(delayed.object.Get())) Destroy(*object);
    if (auto* component = dynamic_cast<Component*>(delayed.object.Get())) Destroy(*component);
    return true;
  });
  for (std::size_t i = 0; i < world.dueEnds.size(); ++i) {  // hooks may destroy more
    Object* due = world.dueEnds[i].Get();
    if (auto* object = dynamic_cast<SceneObject*>(due)) End(*object);
    if (auto* component = dynamic_cast<Component*>(due)) End(*component);
  }
  world.dueEnds.clear();
}

void Life::End(SceneObject& object) {
  const Ref<SceneObject> self(&object);
  if (!self) return;
  // leaving_ makes Refresh deactivate the object, so its WhenDisabled hooks run before
  // WhenDestroyed.
  object.leaving_ = object.destroyed_ = true;
  MarkEnding(object, false);
  Refresh(object);
  // ended_ lets a component report only once, so the loop stops after the first round without a
  // new one.
  for (bool told = true; told;) {  // repeat this, because hooks may add more below the object
    told = false;
    for (Component* component : ComponentsBelow({&object})) {
      // A hook may have moved the component's object away.
      if (component->owner_->IsBelow(object)) told |= RunEndHook(*component);
    }
  }
  if (!self) return;  // a hook has already destroyed it or one of its parents
  std::erase(object.Siblings(), &object);
  FreeLater(object);
}

void Life::End(Component& component) {
  const Ref<Component> self(&component);
  component.leaving_ = true;
  Refresh(component);
  // Needed here because disabling a component doesn't stop its routines.
  RoutineRunner::StopAllOf(component);
  RunEndHook(component);
  if (!self) return;
  std::erase(component.owner_->components_, &component);
  FreeLater(component);
}

bool Life::RunEndHook(Component& component) {
  // A component whose WhenCreated never ran gets no WhenDestroyed either. ended_ is set before the
  // hook, so a nested End can't run it again.
  if (!component.created_ || std::exchange(component.ended_, true)) return false;
  Guarded(&component, [&] { component.WhenDestroyed(); });
  return true;
}

// A destroyed object is only freed at the end of the frame. Until then, its own code may still be running,
// and may add children or components. These are freed with the object.
bool Life::HasEnded(SceneObject& object) {
  // EndReferences has been called on an ended object, so a new Ref to it is empty.
  return !Ref<SceneObject>(&object);
}

void Life::FreeLater(SceneObject& object) {
  for (Component* component : object.components_) FreeLater(*component);
  for (SceneObject* child : object.children_) FreeLater(*child);
  object.EndReferences();
  TheWorld().endedObjects.emplace_back(&object);
}
void Life::FreeLater(Component& component) {
  component.EndReferences();
  TheWorld().endedComponents.emplace_back(&component);
}

void Life::FreeEnded() {
  World& world = TheWorld();
  if (world.endedObjects.empty() && world.endedComponents.empty()) return;
  RoutineRunner::StopOrphans();
  // Moved to a local list, so the objects are destroyed when this function returns, after the
  // components are cleared.
  const auto objects = std::exchange(world.endedObjects, {});
  world.endedComponents.clear();  // before their objects, because destructors may still read those
}
