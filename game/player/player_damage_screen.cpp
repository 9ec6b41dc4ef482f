// What the local player sees of his harm, and what he does about it: overlays, gauges, med kits, a look at
// the attacker.
#include "engine/base/random.h"
#include "engine/scene/find.h"
#include "engine/scene/template.h"
#include "engine/sound/audio_source.h"
#include "engine/time/time.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"
#include "game/backend/character/armor.h"
#include "game/backend/character/slots.h"
#include "game/framework/core/app_controller.h"
#include "game/framework/core/virtual_input.h"
#include "game/match/event_handler.h"
#include "game/match_ui/gauges.h"
#include "game/match_ui/hud.h"
#include "game/player/damage_indicator.h"
#include "game/player/fullscreen_fx.h"
#include "game/player/mouse_look.h"
#include "game/player/player_damage_manager.h"

namespace {

const std::string kToAttacker = "RotateToAttacker";  // too long a text to be made in each frame

constexpr float kUnseen = 0.001f;                             // opacity
constexpr float kLowHealth = 0.1f, kLowHealthOpacity = 0.4f;  // from a tenth down a hit leaves the screen red
constexpr float kFullFlash = 100;
constexpr float kHitEffectSeconds = 0.85f;
constexpr int kPainPercent = 24;         // of the hits are heard
constexpr double kIndicatorRest = 0.25;  // seconds
constexpr int kHealsPerKit = 5;
constexpr float kHealing = 100, kHealSeconds = 1;
constexpr float kHealingShown = 5;  // in the gauge

// Starts at the children because the avatar itself can carry a kv_MouseLook too, the one that
// GetScreen() keeps as mouseLookX. The first one found wins; null if there is none.
kv_MouseLook* LookBelow(const SceneObject& avatar) {
  for (const SceneObject* child : avatar.Children()) {
    if (auto* look = child->GetBelow<kv_MouseLook>(true)) return look;
  }
  return nullptr;
}

// The first match shows its gauges only when the player needs them.
template <class Gauge>
Gauge* FindGauge() {
  // With a HUD controller only its own branch is searched; without one, the whole scene.
  const auto* hud = Find<GamePlayHUDController>();
  return hud ? hud->Owner().GetBelow<Gauge>(true) : Find<Gauge>();
}

}

// Looks up what the methods below draw on. Whatever isn't found stays null, so each of them tests
// before use.
void kv_PlayerDamageManager::GetScreen() {
  _hpController = FindGauge<HPController>();
  _armorController = FindGauge<ArmorController>();
  mouseLookX = Get<kv_MouseLook>();
  mouseLookY = LookBelow(Owner());
  if (const FullscreenFX* effects = AppController::Instance()->FullscreenFX()) {
    if (effects->WhiteFlash) WhiteFlash = effects->WhiteFlash->Get<Image>();
    if (effects->Damage) DamageFlash = effects->Damage->Get<CanvasGroup>();
    HealingFlash = effects->Healing;
    KillFlash = effects->Kill;
  }
  HideOverlays();
  if (_hpController) _hpController->SetHp(0, maxHealth, 0);
  if (_armorController) _armorController->SetArmor(0, 1);
}

void kv_PlayerDamageManager::EachFrame() {
  // The order matters: a kit used in LookAround() heals in the same frame, and the gauges come
  // last to show the outcome.
  if (!localPlayer) return;
  LookAround();
  Heal();
  FadeOverlays();
  ShowGauges();
}

// --- a hit ---

void kv_PlayerDamageManager::ShowHit(const Hit& hit) {
  // OnRoundEnd() clears damageEnabled, so hits after the round leave the screen as it is.
  if (!damageEnabled || health <= 0) return;
  if (hit.flash) {
    // Replaces what is left of an earlier flash, while the red below adds up. A flash of 50 starts
    // at half opacity.
    WhiteFlashAlpha = hit.damage / kFullFlash;
  } else {
    // Not capped: at the default intensity 10 points of damage add 2, so the fade starts well
    // above full opacity and the red stays longer after heavy hits.
    m_alpha += hit.damage * m_UIIntensity;
    if (m_damageEffect) {
      SceneObject& effect = Instantiate(*m_damageEffect, damageEffectTransform->Position(), kNoTurn,
                                        damageEffectTransform.Get());
      Destroy(&effect, kHitEffectSeconds);
    }
  }
  const bool isFall = hit.weapon == FallMethod || hit.weapon == FatalFallMethod;
  // A roll below 24 is heard, unless the last cry still sounds or it was a fall.
  if (!source || Random::Shared().Below(0, 100) >= kPainPercent || source->IsPlaying() || isFall) return;
  if (HitsSound.empty()) return;
  source->PlayOnce(Random::Shared().Pick(HitsSound));
}

// At most four times a second, or the marks would cover the screen.
void kv_PlayerDamageManager::ShowAttacker(const Hit& hit) {
  const bool isSeen = damageEnabled && !hit.flash && hit.from != LocalName();
  auto* indicator = Get<kv_DamageIndicator>();
  if (!isSeen || !indicator || !Time::Reached(indicatorRestsUntil)) return;
  // Moves on only when a mark is shown; hits that come during the rest neither prolong it nor
  // change attackDirection.
  indicatorRestsUntil = Time::Now() + kIndicatorRest;
  // Despite its name this is the attacker's place: LookAround() hands it to LookAt() as a point in
  // the world.
  attackDirection = hit.direction;
  indicator->AttackFrom(hit.direction);
}

// --- buttons ---

void kv_PlayerDamageManager::LookAround() {
  // Zero stands for no attacker yet, so the button has nothing to turn to before the first marked
  // hit.
  const bool wasHit = attackDirection != Vec3(0);  // in this life
  if (wasHit && !dead && CrossPlatformInputManager::GetButtonDown(kToAttacker)) {
    for (const auto& look : {mouseLookY, mouseLookX}) {
      if (look) look->LookAt(attackDirection);
    }
  }
  if (CrossPlatformInputManager::GetButtonDown("Reverse")) {
    if (mouseLookX) mouseLookX->LookAt(180);
  } else if (CrossPlatformInputManager::GetButtonUp("MedKit")) {
    UseMedKit();
  }
}

void kv_PlayerDamageManager::UseMedKit() {
  // The slot is asked last, so that a press at full health never touches it.
  if (health >= maxHealth || !slots || !slots->UseSlot("MedKit")) return;
  // Adds to what is still due: a second kit with 3 heals left makes 8.
  medKitIsUsed += kHealsPerKit;
  // A full timer lets Heal() pass its test in this very frame. The five heals of a kit thus come
  // at about 0, 1, 2, 3 and 4 seconds.
  medKitTimer = kHealSeconds;  // the first time is now
  if (!HealingFlash) return;
  HealingFlash->SetActive(true);
  StartTimer("HideHealing", kHealSeconds, 0, &kv_PlayerDamageManager::HideHealing);
}

void kv_PlayerDamageManager::HideHealing() {
  if (HealingFlash) HealingFlash->SetActive(false);
}

void kv_PlayerDamageManager::Heal() {
  // Death cancels the heals still due, or they would carry over into the next life.
  if (dead) medKitIsUsed = 0;
  if (medKitIsUsed == 0) return;
  medKitTimer += Time::FrameTime();
  if (medKitTimer < kHealSeconds) return;
  // Starts from zero instead of keeping the surplus, so heals are never less than a second apart
  // but may drift by part of a frame.
  medKitTimer = 0;
  --medKitIsUsed;
  if (source) source->PlayOnce(MedKitSound);
  // Health isn't changed here; the amount goes out as a pick-up event.
  kv_EventHandler::PickUpEvent(kHealing);
}

// --- the screen ---

void kv_PlayerDamageManager::FadeOverlays() {
  const float share = Time::FrameTime() * m_FadeSpeed;
  // Low health alone doesn't redden the screen: a hit must first lift m_alpha above kUnseen. Then
  // it settles at 0.4 with 5 of 100 health left, and fades towards 0 with 50.
  if (m_alpha > kUnseen)
    m_alpha = Lerp(m_alpha, health / maxHealth < kLowHealth ? kLowHealthOpacity : 0, share);
  if (DamageFlash) {
    // The fade takes a share of the rest each frame and only creeps towards its goal, so below
    // kUnseen the object is switched off.
    DamageFlash->Owner().SetActive(m_alpha > kUnseen);
    DamageFlash->opacity = m_alpha;
  }
  WhiteFlashAlpha = Lerp(WhiteFlashAlpha, 0, share);
  if (WhiteFlash) {
    WhiteFlash->Owner().SetActive(WhiteFlashAlpha > kUnseen);
    WhiteFlash->tint = Color::White.WithAlpha(WhiteFlashAlpha);
  }
}

// Leaves m_alpha and WhiteFlashAlpha alone: if either is still above kUnseen, the next
// FadeOverlays() shows its overlay again.
void kv_PlayerDamageManager::HideOverlays() {
  if (WhiteFlash) WhiteFlash->Owner().SetActive(false);
  if (DamageFlash) DamageFlash->Owner().SetActive(false);
  if (KillFlash) KillFlash->SetActive(false);
  HideHealing();
}

void kv_PlayerDamageManager::ShowGauges() {
  // The healing mark stays as long as heals are due, not just while the overlay shows.
  if (_hpController) _hpController->SetHp(health, maxHealth, medKitIsUsed > 0 ? kHealingShown : 0);
  if (_armorController && armor) _armorController->SetArmor(armor->CurrentValue, armor->MaxValue());
}
