// The base of everything in a scene that plays with others.
#pragma once

#include "engine/scene/scene_object.h"
#include "services/rooms/call_list.h"
#include "services/rooms/player.h"
#include "services/rooms/stream.h"

class NetworkComponent : public Component {
 public:
  Ref<NetworkView> View() const;  // on its own object, else on the nearest one above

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

  virtual void ListCalls(CallList& calls) {
    (void)calls;
  }  // the only operations that others can run; asked once per class
  virtual void WriteStream(StreamWriter& out) { (void)out; }
  virtual void ReadStream(StreamReader& in) { (void)in; }

 private:
  friend class RoomObjects;
  friend class RoomClient;
};
