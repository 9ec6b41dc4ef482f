// Base class for components that are synchronised between the players of a room.
#pragma once

#include "engine/scene/scene_object.h"
#include "services/rooms/call_list.h"
#include "services/rooms/player.h"
#include "services/rooms/stream.h"

enum class To : std::uint8_t { All, Others };
enum class Kept : std::uint8_t { No, Yes };  // for players who join later

class NetworkComponent : public Component {
 public:
  // The view of its own object, or of the nearest parent that has one. Looked up once, then remembered.
  const Ref<NetworkView>& View() const;

 protected:
  // Notifications reach all created components on active objects, even disabled ones.
  virtual void WhenLobbyJoined() {}  // called after a failed Create or Join, too
  virtual void WhenRoomCreated() {}
  virtual void WhenRoomJoined() {}
  virtual void WhenRoomLeft() {}
  virtual void WhenPlayerJoined(const PlayerPtr& player) { (void)player; }
  virtual void WhenPlayerLeft(const PlayerPtr& player) { (void)player; }
  virtual void WhenMasterSwitched(const PlayerPtr& master) { (void)master; }
  virtual void WhenConnectFailed(int cause) { (void)cause; }     // connecting has failed
  virtual void WhenConnectionFailed(int cause) { (void)cause; }  // the connection was lost
  virtual void WhenDisconnected() {}

  // Runs one of this component's listed operations in the other players' games, and with To::All also here.
  // The compiler checks the arguments. Sends the message first, then runs the operation here before
  // returning.
  //   Call(&kv_PlayerDamageManager::SyncHealth, To::All, Kept::Yes, health);
  template <class C, class... Params, class... Args>
  void Call(void (C::*handler)(Params...), To to, Kept kept, const Args&... args) {
    constexpr std::size_t kInfo = (std::same_as<std::decay_t<Params>, CallInfo> || ... || false);
    static_assert(sizeof...(Args) == sizeof...(Params) - kInfo,
                  "The operation has a different number of parameters.");
    std::tuple<std::decay_t<Params>...> taken;
    StreamWriter out;
    [&]<std::size_t... I>(std::index_sequence<I...>) {
      ((std::get<I>(taken) = args, out.Write(std::get<I>(taken))), ...);
    }(std::index_sequence_for<Args...>());
    CallWith(CallList::KeyOf(handler), to, kept, out.Written());
  }

  // Lists the operations that other players may run; they can't run any others. Called once per class.
  virtual void ListCalls(CallList& calls) { (void)calls; }
  virtual void WriteStream(StreamWriter& out) { (void)out; }
  virtual void ReadStream(StreamReader& in) { (void)in; }

 private:
  friend class RoomObjects;
  friend class RoomClient;
  void CallWith(const CallList::Key& handler, To to, Kept kept, const Values& arguments);

  mutable Ref<NetworkView> view_;
};
