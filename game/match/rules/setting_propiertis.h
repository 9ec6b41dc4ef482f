// Resets the local player's properties for a match, and adds the team scores to a new room.
#pragma once

#include "services/rooms/network_component.h"

class kv_SettingPropiertis : public NetworkComponent {
 public:
  Ref<SceneObject> CTFObjects;  // only shown in the capture the flag mode

  void SettingPropiertis();
  void GetRoomInfo();  // shows or hides CTFObjects

 protected:
  void WhenStarted() override;
  void WhenRoomJoined() override;
  void WhenMasterSwitched(const PlayerPtr& master) override;
};
