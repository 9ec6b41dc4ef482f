// Lays the moves of arms and head over those of a figure that plays single clips, by what its weapon does.
// Needs a ClipPlayer beside it.
#pragma once

#include "game/weapons/gun.h"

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

  bool isKnifeFire = false;  // a stroke is shown to its end
  bool isIdle = false;
};
