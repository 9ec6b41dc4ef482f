// Shows the local player's injuries: overlays, gauges and sounds. Also handles the buttons for medikits and
// for turning to the attacker. The local avatar adds this component to itself at its start.
#pragma once

#include "game/match/player/player_damage_manager.h"

class ArmorController;
class CanvasGroup;
class HPController;
class Image;
class kv_MouseLook;

class DamageScreen : public Component {
 public:
  void ShowHit(const kv_PlayerDamageManager::Hit& hit);
  void ShowAttacker(const kv_PlayerDamageManager::Hit& hit);

 protected:
  void WhenCreated() override;
  void EachFrame() override;
  void WhenDisabled() override { HideOverlays(); }

 private:
  void FindOverlays();
  void ReadButtons();
  void UseMedKit();
  void Heal();
  void HideHealing();
  void FadeOverlays();
  void HideOverlays();
  void ShowGauges();

  Ref<kv_PlayerDamageManager> body_;
  Ref<Image> WhiteFlash;
  Ref<CanvasGroup> DamageFlash;
  Ref<SceneObject> HealingFlash, KillFlash;
  float m_alpha = 0, WhiteFlashAlpha = 0;  // opacity of DamageFlash and WhiteFlash
  float visible_ = 1;                      // multiplies both; 0 soon after the death
  Ref<HPController> _hpController;
  Ref<ArmorController> _armorController;
  Ref<kv_MouseLook> mouseLookX, mouseLookY;
  std::optional<Vec3> attacker_;  // position of the last attacker in this life
  double indicatorRestsUntil = 0;
  int medKitIsUsed = 0;   // how many times it will still heal
  float medKitTimer = 0;  // seconds since it last healed
};
