// The camera of the dead. It waits on each ragdoll, disabled, and looks at the killer; against the monsters
// it goes with those who still live.
#pragma once

#include "engine/base/math.h"
#include "engine/scene/component.h"

class SpectatorController;
class kv_RoomMenu;

class kv_KillCam : public Component {
 public:
  // Shows the death screen. The killer as his player's properties tell of him; the time is that until the
  // respawn.
  void Send_Target(const std::string& t_target, float t_time, const std::string& weapon, int weaponRarity,
                   int weaponLevel, std::int64_t killerRating, int killerLevel, const std::string& killSign,
                   const std::string& killSignColor, const std::string& avatarUrl);

 protected:
  void WhenCreated() override;
  void WhenEnabled() override;
  void WhenDisabled() override;
  void AfterFrame() override;

 private:
  struct Eye {
    Vec3 place{0};
    Quat turn = kNoTurn;
    float width = 60;  // of the view, in degrees
  };

  // Who can be watched.
  void RenewList();
  void LookAround();
  void FollowNext();
  void Watch(int index);
  void End();

  // Where the camera is.
  Ref<SceneObject> Subject() const;  // none: the own body
  Eye Now() const;
  Eye EyeOverBody();
  Eye EyeBehind(const SceneObject& other);
  void GlideTo(const Eye& eye);

  std::vector<Ref<SceneObject>> OtherList;
  int CurrentOther = 0;
  std::string Follow, Killer, Weapon;
  bool isGV = false;
  Ref<SpectatorController> spectator;
  Ref<kv_RoomMenu> roomMenu;

  Ref<SceneObject> watched_;     // the killer, or a teammate; none: the own body
  Ref<SceneObject> body_;        // it ends sooner than the view of it
  Vec3 bodyPlace_{0}, back_{0};  // the latter leads away from the body, behind the eyes of the dead
  double diedAt_ = 0;
  Ref<SceneObject> subject_;  // towards which the camera glides, or has glided
  Quat heading_ = kNoTurn;    // behind him
  double glideStart_ = 0;
  Eye glideFrom_;
};
