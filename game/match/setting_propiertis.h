// Gives the local player a fresh set of properties for a match, and a new room its team scores.
#pragma once

#include "services/rooms/network_component.h"

class kv_SettingPropiertis : public NetworkComponent {
 public:
  Ref<SceneObject> CTFObjects;  // seen only where flags are played for

  void SettingPropiertis();
  void GetRoomInfo();  // shows or hides the flags' things

 protected:
  void WhenStarted() override;
  void WhenRoomJoined() override;
  void WhenMasterSwitched(const PlayerPtr& master) override;
};
