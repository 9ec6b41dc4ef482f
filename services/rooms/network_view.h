// Gives an object the same identity in the games of all players in a room. An object has at most one; in
// templates, it must be on the root.
#pragma once

#include "services/rooms/network_component.h"

class NetworkView : public Component {
 public:
  int Id() const { return id_; }
  void SetId(int id);                     // for scene objects: below 1 000 000, the same in all games
  int OwnerId() const { return owner_; }  // an actor number; 0 for room and scene objects
  bool IsControlled() const;              // by the local player: as its owner, or as master if that is 0
  const Values& Data() const { return data_; }  // passed to InstantiateForRoom

  Ref<NetworkComponent> observed;  // the component whose stream is sent, if any
  float streamsPerSecond = 20;

 private:
  friend class RoomObjects;  // sets these before the object is activated

  int id_ = 0, owner_ = 0;
  Values data_;
  double nextStream_ = 0;
};
