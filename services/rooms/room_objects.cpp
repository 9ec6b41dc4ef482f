/*
 * Keeps the scene's network objects in step with the room. Objects made here and those announced
 * by others both pass through Build, and views_ then finds them by id for calls, streams and
 * destruction. Local calls are sent and then run, while received ones go straight to Run, which
 * checks the rights of the caller. Game code runs in the middle of many of these steps and may
 * destroy objects or change views_, so loops that call it work on collected references.
 */
#include "services/rooms/room_objects.h"

#include "engine/base/text.h"
#include "engine/scene/find.h"
#include "engine/scene/template.h"
#include "services/rooms/client.h"

// --- making and ending ---

Ref<SceneObject> RoomObjects::Make(const std::string& path, Vec3 position, Quat rotation, bool forRoom,
                                   const Values& data) {
  if (session_.GetState() != RoomSession::State::InRoom) {
    Log::Warning(Format("Rooms: {0} can't be created outside a room.", path));
    return {};
  }
  const int owner = forRoom ? 0 : session_.LocalPlayer()->actorNumber;
  const RoomObject shared{session_.NewViewId(), owner, path, position, rotation, data};
  // Build announces the object only after its own checks, so the others don't hear of one that
  // can't be made here.
  return Build(shared, [&] { return session_.MakeObject(shared); });
}

void RoomObjects::Made(const RoomObject& shared) {
  Build(shared, [] { return true; });
}

Ref<SceneObject> RoomObjects::Build(const RoomObject& shared, const Announce& announce) {
  // Thrown to get out of Instantiate from within its callback.
  struct Refused : std::runtime_error {
    using std::runtime_error::runtime_error;
  };
  const auto what = Resources::Load<Template>(shared.path);
  Ref<SceneObject> made;
  try {
    if (!what) throw Refused("there is no such template");
    ::Instantiate(*what, shared.position, shared.rotation, nullptr, [&](SceneObject& root) {
      auto* view = root.Get<NetworkView>();
      if (!view) throw Refused("its root has no NetworkView");
      if (!announce()) throw Refused("it can't be sent");
      view->owner_ = shared.owner;
      view->data_ = shared.data;
      view->SetId(shared.view);
      made = &root;
    });
  } catch (const Refused& why) {
    log_.Warning(clock_.RealSeconds(),
                 [&] { return Format("Rooms: {0} can't be created: {1}.", shared.path, why.what()); });
    return {};
  }
  if (made) Rooms::OnInstantiated.Raise(*made, shared.data);
  return made;
}

void RoomObjects::Destroy(SceneObject& object) {
  // A second call for the same object must not send another request.
  if (object.Ending()) return;
  const auto* view = object.Get<NetworkView>();
  const bool inRoom = session_.GetState() == RoomSession::State::InRoom;
  // In a room, the session must accept the request before anything is destroyed here. Objects
  // without a view are refused as well. Outside a room, anything can be destroyed.
  if (inRoom && (!view || !session_.DestroyObject(view->Id()))) {
    return Log::Warning(
        Format("Rooms: {0} isn't destroyed, because this player doesn't control it.", object.name));
  }
  // The object may take a moment to end, but messages for this id should no longer find it.
  if (view) views_.erase(view->Id());
  ::Destroy(&object);
}

void RoomObjects::Destroyed(int id) {
  // Control isn't checked, since the service has already decided. This also removes an object made
  // here that the service refused. Unknown ids are ignored.
  if (NetworkView* view = Find(id)) DestroyNow(&view->Owner());
}

void RoomObjects::DestroyShared() {
  // Ids from here on were given to objects made in the room. Those below belong to the scene,
  // which outlives the room.
  const auto first = views_.lower_bound(Limits::kViewsPerPlayer);
  for (auto at = first; at != views_.end(); ++at) {
    if (NetworkView* view = at->second.Get()) ::Destroy(&view->Owner());
  }
  views_.erase(first, views_.end());
}

// --- finding ---

void RoomObjects::Register(NetworkView& view) {
  // Removes views that no longer exist, and the entry under this view's previous id, so that it
  // can't be found under two.
  std::erase_if(views_, [&](const auto& entry) { return !entry.second || entry.second.Get() == &view; });
  if (view.Id() == 0) return;
  const auto [place, isNew] = views_.try_emplace(view.Id(), &view);
  if (!isNew) {
    Log::Warning(Format("Rooms: {0} and {1} have the same view id {2}; the first keeps it.",
                        place->second->Owner().name, view.Owner().name, view.Id()));
    // With id 0 the view has no entry, so it neither receives calls nor sends streams.
    view.id_ = 0;
  }
}

NetworkView* RoomObjects::Find(int id) {
  const auto found = views_.find(id);
  return found == views_.end() ? nullptr : found->second.Get();
}

bool RoomObjects::CanBeCalled(int id) {
  const NetworkView* view = Find(id);
  // False only for an active view that hasn't started yet and soon will. A missing or inactive one
  // mustn't hold up the messages, because it may never start.
  return !view || !view->ActiveAndEnabled() || view->Started();
}

// --- calls ---

const CallList& RoomObjects::CallsOf(NetworkComponent& component) {
  // Filled by the first component of each type and shared by the rest, so ListCalls must list the
  // same operations for every instance. Deliberately never freed, so it can still be used while
  // the program shuts down.
  static auto& lists = *new std::unordered_map<std::type_index, CallList>;
  const auto [place, isNew] = lists.try_emplace(typeid(component));
  if (isNew) component.ListCalls(place->second);
  // The reference stays valid when more types are added, because an unordered_map doesn't move its
  // elements.
  return place->second;
}

bool RoomObjects::IsForController(NetworkView& view, std::string_view name) {
  // One component that reserves the name for the controller is enough to reserve the whole call.
  return std::ranges::any_of(view.Owner().Components(), [&](Component* component) {
    auto* networked = dynamic_cast<NetworkComponent*>(component);
    const auto* entry = networked ? CallsOf(*networked).Find(name) : nullptr;
    return entry && entry->from == From::Controller;
  });
}

void RoomObjects::Call(NetworkView& view, std::string_view name, To to, Kept kept, const Values& arguments) {
  // Outside a room the operation doesn't run at all, not even locally.
  if (!session_.InRoom()) return;
  if (IsForController(view, name) && !view.IsControlled())
    return Warn("Rooms: {0} isn't called, because another player controls view {1}.", name, view.Id());
  // Send the message first: calls made by the operation itself must reach the others after it.
  session_.Call(view.Id(), name, arguments, kept == Kept::Yes);
  // Run directly, because the service forwards the call only to the other players.
  if (to == To::All) Run(view, name, arguments, session_.LocalPlayer(), view.IsControlled());
}

void RoomObjects::Called(int id, const std::string& name, const Values& arguments, const PlayerPtr& sender,
                         bool byController) {
  if (NetworkView* view = Find(id)) {
    Run(*view, name, arguments, sender, byController);
  } else if (id < Limits::kViewsPerPlayer) {  // one made in the room may just have been destroyed
    Warn("Rooms: {0} was called on the unknown view {1}.", name, id);
  }
}

void RoomObjects::Run(NetworkView& view, std::string_view name, const Values& arguments,
                      const PlayerPtr& sender, bool byController) {
  // Copied now, because an operation may destroy the view before a later warning needs its id.
  const int id = view.Id();
  const CallInfo info{sender, &view};
  std::vector<Ref<NetworkComponent>> components;
  for (Component* component : view.Owner().Components()) {
    auto* networked = dynamic_cast<NetworkComponent*>(component);
    if (networked && CallsOf(*networked).Find(name)) components.emplace_back(networked);
  }
  if (components.empty()) Warn("Rooms: there is no operation {0} on view {1}.", name, id);
  for (const auto& component : components) {
    // An operation that ran earlier in this loop may have destroyed this component.
    NetworkComponent* called = component.Get();
    if (!called) continue;
    const auto* entry = CallsOf(*called).Find(name);
    // For received calls, byController comes from the service, which knew the master and owner
    // when it handled the call. Other components with the same name still run.
    if (entry->from == From::Controller && !byController) {
      Warn("Rooms: {0} on view {1} was called by a player who doesn't control it.", name, id);
      continue;
    }
    Guarded(called, [&] {
      if (!entry->run(*called, arguments, info))
        Warn("Rooms: {0} on view {1} was called with wrong arguments.", name, id);
    });
  }
}

void RoomObjects::Warn(std::string_view pattern, std::string_view name, int id) {
  log_.Warning(clock_.RealSeconds(), [&] { return Format(pattern, name, id); });
}

// --- streams ---

void RoomObjects::SendStreams() {
  if (session_.GetState() != RoomSession::State::InRoom) return;
  const double now = clock_.RealSeconds();
  // WriteStream may create or destroy views, which would disturb a loop over views_. The list is a
  // member, so its memory is reused each frame.
  due_.clear();
  for (const auto& [id, ref] : views_) {
    const NetworkView* view = ref.Get();
    if (view && view->observed && view->Owner().Active() && now >= view->nextStream_ &&
        view->IsControlled()) {
      due_.push_back(ref);
    }
  }
  for (const auto& ref : due_) {
    NetworkView* view = ref.Get();
    NetworkComponent* observed = view ? view->observed.Get() : nullptr;
    if (!observed) continue;
    const double period = 1 / static_cast<double>(view->streamsPerSecond);
    // Keeps the rhythm despite uneven frames. At 10 per second, a stream due at 5.00 but sent at
    // 5.03 is next due at 5.10, not 5.13. After a long pause the past is dropped: due at 5.00 and
    // sent at 8.00, the next is due at 8.00, so there is one extra stream instead of thirty.
    view->nextStream_ = std::max(view->nextStream_, now - period) + period;
    Guarded(observed, [&] {
      StreamWriter out;
      observed->WriteStream(out);
      session_.SendStream(view->Id(), out.Written());
    });
  }
}

void RoomObjects::Streamed(int id, const Values& values) {
  NetworkView* view = Find(id);
  NetworkComponent* observed = view ? view->observed.Get() : nullptr;
  // Values for a component that isn't ready are dropped, not stored.
  if (!observed || !observed->Created()) return;
  Guarded(observed, [&] {
    StreamReader in(values);
    observed->ReadStream(in);
  });
}
