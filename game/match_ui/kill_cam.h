// The camera of the dead. It waits on each ragdoll, disabled, and looks at the killer; against the monsters
// it goes with those who still live.
#pragma once

#include "engine/scene/component.h"

class SpectatorController;
class kv_RoomMenu;

class kv_KillCam : public Component {
 public:
  // The killer as his player's properties tell of him; the time is that until the respawn.
  void Send_Target(const std::string& t_target, float t_time, const std::string& weapon, int weaponRarity,
                   int weaponLevel, std::int64_t killerRating, int killerLevel, const std::string& killSign,
                   const std::string& killSignColor, const std::string& avatarUrl);

  const std::string& FollowedName() const { return Follow; }

 protected:
  void WhenCreated() override;
  void WhenEnabled() override;
  void WhenDisabled() override;
  void AfterFrame() override;

 private:
  std::vector<Ref<SceneObject>> OtherList;  // who can be watched
  int CurrentOther = 0;
  std::string Follow, Killer, Weapon;
  bool isGV = false;
  Ref<SpectatorController> spectator;
  Ref<kv_RoomMenu> roomMenu;
};
