// The camera for dead players. Belongs on each ragdoll, disabled until it is needed. Shows the killer; in
// matches against monsters, follows the surviving players instead.
#pragma once

#include "engine/base/math.h"
#include "engine/scene/component.h"

class RigidBody;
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
  struct Eye {
    Vec3 place{0};
    Quat turn = kNoTurn;
    float width = 60;  // the field of view, in degrees
  };

  // Choosing who to watch.
  void RenewList();
  void LookAround();
  void FollowNext();
  void Watch(int index);
  void ShowOverview();
  void End();

  // Moving the camera.
  Ref<SceneObject> Subject() const;  // null: the dead player's body
  Eye Now() const;
  void StepBackFromBody();
  Vec3 WayFromBody(Vec3 back) const;
  void RiseFromHead();
  Eye EyeOverBody();
  Eye EyeBehind(const SceneObject& other);
  void StartGlide();
  void GlideTo(const Eye& eye);
  void FollowTo(Eye eye);
  void JumpTo(const Eye& eye);
  void Show(const Eye& eye);
  static Eye Between(const Eye& from, const Eye& to, float share);

  std::vector<Ref<SceneObject>> OtherList;
  int CurrentOther = 0;
  std::string Follow, Killer, Weapon;
  bool isGV = false;
  Ref<SpectatorController> spectator;
  Ref<kv_RoomMenu> roomMenu;

  Ref<SceneObject> watched_;     // the killer, or a teammate against monsters; null: the dead player's body
  Ref<RigidBody> body_;          // of the last player shown; may be destroyed while the camera still shows it
  Vec3 bodyPlace_{0}, back_{0};  // position of the body, and the camera's offset from it
  double diedAt_ = 0, bodySince_ = 0;  // bodySince_: when the last player shown died
  Ref<SceneObject> subject_;           // the living player whom the camera shows, or is moving to
  Quat heading_ = kNoTurn;             // horizontal direction of the camera when it is behind a player
  float reach_ = 0;                    // its greatest distance from them; grows slowly
  Vec3 head_{0};                       // of the player or body; must stay visible
  double glideStart_ = 0, wayWasFreeAt_ = 0;
  Eye glideFrom_, aim_;  // aim_: where the glide has come to
  Vec3 next_{0};         // where the camera is moving to: to aim_, or around a wall
};
