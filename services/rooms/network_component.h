// The base of everything in a scene that plays with others.
#pragma once

#include "engine/scene/scene_object.h"
#include "services/rooms/call_list.h"
#include "services/rooms/player.h"
#include "services/rooms/stream.h"

enum class To : std::uint8_t { All, Others };
enum class Kept : std::uint8_t { No, Yes };  // for players who join later

class NetworkComponent : public Component {
 public:
  // On its own object, else on the nearest one above; the first one found stays.
  const Ref<NetworkView>& View() const;

 protected:
  // Notices reach every component that was created, on every active object, whether it is enabled or not.
  virtual void WhenLobbyJoined() {}  // also when a room could not be made or joined
  virtual void WhenRoomCreated() {}
  virtual void WhenRoomJoined() {}
  virtual void WhenRoomLeft() {}
  virtual void WhenPlayerJoined(const PlayerPtr& player) { (void)player; }
  virtual void WhenPlayerLeft(const PlayerPtr& player) { (void)player; }
  virtual void WhenMasterSwitched(const PlayerPtr& master) { (void)master; }
  virtual void WhenConnectFailed(int cause) { (void)cause; }     // an attempt
  virtual void WhenConnectionFailed(int cause) { (void)cause; }  // an established connection
  virtual void WhenDisconnected() {}

  // Runs one of this component's listed operations for everybody. The compiler checks the arguments against
  // its parameters. Here it has run when this returns, after the message has gone out.
  //   Call(&kv_PlayerDamageManager::SyncHealth, To::All, Kept::Yes, health);
  template <class C, class... Params, class... Args>
  void Call(void (C::*handler)(Params...), To to, Kept kept, const Args&... args) {
    constexpr std::size_t kInfo = (std::same_as<std::decay_t<Params>, CallInfo> || ... || false);
    static_assert(sizeof...(Args) == sizeof...(Params) - kInfo, "The operation takes other arguments.");
    std::tuple<std::decay_t<Params>...> taken;
    StreamWriter out;
    [&]<std::size_t... I>(std::index_sequence<I...>) {
      ((std::get<I>(taken) = args, out.Write(std::get<I>(taken))), ...);
    }
    (std::index_sequence_for<Args...>());
    CallWith(CallList::KeyOf(handler), to, kept, out.Written());
  }

  virtual void ListCalls(CallList& calls) {
    (void)calls;
  }  // the only operations that others can run; asked once per class
  virtual void WriteStream(StreamWriter& out) { (void)out; }
  virtual void ReadStream(StreamReader& in) { (void)in; }

 private:
  friend class RoomObjects;
  friend class RoomClient;
  void CallWith(const CallList::Key& handler, To to, Kept kept, const Values& arguments);

  mutable Ref<NetworkView> view_;
};
