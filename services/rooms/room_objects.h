// The networked objects of this process. Creates, destroys, calls and streams them, locally and for other
// players.
#pragma once

#include "services/rooms/network_view.h"
#include "services/rooms/session.h"

class RoomObjects {
 public:
  explicit RoomObjects(RoomSession& session, const Clock& clock) : session_(session), clock_(clock) {}

  Ref<SceneObject> Make(const std::string& path, Vec3 position, Quat rotation, bool forRoom,
                        const Values& data);
  void Destroy(SceneObject& object);
  void DestroyShared();  // all that were created in the room; scene objects stay

  void Register(NetworkView& view);
  NetworkView* Find(int id);
  bool CanBeCalled(int id);
  void Call(NetworkView& view, std::string_view name, To to, Kept kept, const Values& arguments);
  void SendStreams();

  // Messages from other players.
  void Made(const RoomObject& shared);
  void Destroyed(int id);
  void Called(int id, const std::string& name, const Values& arguments, const PlayerPtr& sender,
              bool byController);
  void Streamed(int id, const Values& values);

  static const CallList& CallsOf(NetworkComponent& component);

 private:
  // Tells the other players about the new object before it is activated. Returns false if that isn't allowed.
  using Announce = std::function<bool()>;
  Ref<SceneObject> Build(const RoomObject& shared, const Announce& announce);

  static bool IsForController(NetworkView& view, std::string_view name);
  void Run(NetworkView& view, std::string_view name, const Values& arguments, const PlayerPtr& sender,
           bool byController);
  void Warn(std::string_view pattern, std::string_view name, int id);

  RoomSession& session_;
  const Clock& clock_;
  QuietLog log_;
  std::map<int, Ref<NetworkView>> views_;
  std::vector<Ref<NetworkView>> due_;  // views with a stream due now; kept between frames to reuse its memory
};
