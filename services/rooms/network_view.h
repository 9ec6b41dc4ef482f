// What makes an object the same one for all players of a room. At most one on each object; a template's sits
// on its root.
#pragma once

#include "services/rooms/network_component.h"

class NetworkView : public Component {
 public:
  int Id() const { return id_; }
  void SetId(int id);                     // for scene objects, below 1 000 000 and the same for all players
  int OwnerId() const { return owner_; }  // an actor number; 0 for room and scene objects
  bool IsControlled() const;              // by its owner; with owner 0 by the master
  const Values& Data() const { return data_; }  // what InstantiateForRoom was given

  Ref<NetworkComponent> observed;  // whose stream is sent, if any
  float streamsPerSecond = 20;

 private:
  friend class RoomObjects;  // fills these in before the object wakes

  int id_ = 0, owner_ = 0;
  Values data_;
  double nextStream_ = 0;
};
