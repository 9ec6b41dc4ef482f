// What the local player sees and hears of his harm, and what he does about it: overlays, gauges, medikits, a
// look at the attacker. His avatar gets it when its life begins.
#pragma once

#include "game/player/player_damage_manager.h"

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
  float m_alpha = 0, WhiteFlashAlpha = 0;  // how much of the two is seen
  Ref<HPController> _hpController;
  Ref<ArmorController> _armorController;
  Ref<kv_MouseLook> mouseLookX, mouseLookY;
  std::optional<Vec3> attacker_;  // where the last one stood; none yet in this life
  double indicatorRestsUntil = 0;
  int medKitIsUsed = 0;   // times that it still heals
  float medKitTimer = 0;  // seconds since the last time
};
