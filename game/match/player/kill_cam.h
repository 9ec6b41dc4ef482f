// The camera for dead players. Belongs on each ragdoll, disabled until it is needed. Shows the killer; in
// matches against monsters, follows the surviving players instead.
#pragma once

#include "game/match/player/kill_cam_flight.h"

class SpectatorController;
class kv_RoomMenu;

class kv_KillCam : public Component {
 public:
  // Shows the screen for dead players. The killer's values come from their player properties. `t_time`:
  // seconds until the respawn.
  void Send_Target(const std::string& t_target, float t_time, const std::string& weapon, int weaponRarity,
                   int weaponLevel, std::int64_t killerRating, int killerLevel, const std::string& killSign,
                   const std::string& killSignColor, const std::string& avatarUrl);

 protected:
  void WhenCreated() override;
  void WhenEnabled() override;
  void WhenDisabled() override;
  void AfterFrame() override;

 private:
  void RenewList();
  void LookAround();
  void FollowNext();
  void Watch(int index);
  SceneObject* Subject() const;
  void ShowOverview();
  void End();

  std::vector<Ref<SceneObject>> OtherList;
  int CurrentOther = 0;
  std::string Follow, Killer, Weapon;
  bool isGV = false;
  Ref<SpectatorController> spectator;
  Ref<kv_RoomMenu> roomMenu;

  Ref<SceneObject> watched_;  // the killer, or a teammate against monsters; null: the dead player's body
  double diedAt_ = 0;
  KillCamFlight flight_{Owner()};
};
