// Adds the movements of arms and head to a figure that plays single clips, depending on its weapon. Needs a
// ClipPlayer on the same object.
#pragma once

#include "game/match/weapons/gun.h"

class ClipPlayer;

class kv_UpperAnimations : public Component {
 public:
  // Set by the template.
  Ref<SceneObject> ShoulderR, ShouldeL, HeadBone;
  bool TakeHeadInAnim = true;
  std::string FireAnimation = "StandingFire", FirePistolAnim = "StandingPistolFire",
              FireKnifeAnim = "KnifeFire", ReloadAnimation = "StandingReloadM4",
              AimedAnimation = "StandingAim", IdleAnimation = "Idle", IdlePistolAnim = "StandingPistol",
              IdleKnifeAnim = "KnifeIdle", RunningAnim = "Standing";

  bool m_Update = true;
  std::string m_state;  // "Firing", "Reloading", "Aimed" or "Running"; anything else: idle
  kv_Gun::weaponType m_WeaponType = kv_Gun::weaponType::Machinegun;
  void ChangeType(int type);

 protected:
  void WhenEnabled() override;
  void EachFrame() override;

 private:
  void Fire(ClipPlayer& clips);
  void Rest(ClipPlayer& clips);
  Routine WaitKnife();

  bool isKnifeFire = false;  // a melee attack is playing, and must not be interrupted
  bool isIdle = false;
};
