/*
 * Shows the local player what happens to the body: hits, attackers, healing, health and armor.
 * ShowHit() and ShowAttacker() raise opacities and store the attacker's position, and EachFrame()
 * then reads the buttons, heals, fades the overlays and updates the gauges. The values come from
 * the kv_PlayerDamageManager on the same object, which must exist when this component is created.
 * Overlays and gauges are optional and tested before use.
 */
#include "game/match/player/damage_screen.h"

#include "engine/base/random.h"
#include "engine/scene/find.h"
#include "engine/scene/template.h"
#include "engine/sound/audio_source.h"
#include "engine/time/time.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"
#include "game/account/character/armor.h"
#include "game/framework/core/virtual_input.h"
#include "game/match/hud/gauges.h"
#include "game/match/hud/hud.h"
#include "game/match/player/damage_indicator.h"
#include "game/match/player/fullscreen_fx.h"
#include "game/match/player/mouse_look.h"
#include "game/match/player/slots.h"
#include "game/match/rules/utility_helper.h"

namespace {

// A constant, because creating this string in each frame would allocate memory.
const std::string kToAttacker = "RotateToAttacker";

constexpr float kUnseen = 0.001f;  // overlays with a lower opacity are hidden
// Below a tenth of the health, the red overlay stays visible with this opacity.
constexpr float kLowHealth = 0.1f, kLowHealthOpacity = 0.4f;
// Damage that makes the white flash fully opaque; 50 gives half the opacity.
constexpr float kFullFlash = 100;
constexpr float kClearSeconds = 0.12f;  // after a death; the avatar then exists a little longer
constexpr float kHitEffectSeconds = 0.85f;
constexpr int kPainPercent = 24;         // percentage of hits that make the player cry out
constexpr double kIndicatorRest = 0.25;  // seconds between two marks
constexpr int kHealsPerKit = 5;
constexpr float kHealing = 100, kHealSeconds = 1;
constexpr float kHealingShown = 5;  // seconds; displayed on the medikit button

// Searches below the avatar and not on it, because the avatar can carry a kv_MouseLook of its own,
// which WhenCreated() keeps as mouseLookX.
kv_MouseLook* LookBelow(const SceneObject& avatar) {
  for (const SceneObject* child : avatar.Children()) {
    if (auto* look = child->GetBelow<kv_MouseLook>(true)) return look;
  }
  return nullptr;
}

// Also finds inactive gauges: the tutorial hides them until they are needed.
template <class Gauge>
Gauge* FindGauge() {
  const auto* hud = Find<GamePlayHUDController>();
  return hud ? hud->Owner().GetBelow<Gauge>(true) : Find<Gauge>();
}

void ShowEffect(const kv_PlayerDamageManager& body) {
  if (!body.m_damageEffect) return;
  const Ref<SceneObject>& at = body.damageEffectTransform;
  Destroy(&Instantiate(*body.m_damageEffect, at->Position(), kNoTurn, at.Get()), kHitEffectSeconds);
}

void PlayPainSound(const kv_PlayerDamageManager& body) {
  auto* voice = body.Get<AudioSource>();
  if (voice && !voice->IsPlaying() && !body.HitsSound.empty())
    voice->PlayOnce(Random::Shared().Pick(body.HitsSound));
}

}

void DamageScreen::WhenCreated() {
  body_ = Get<kv_PlayerDamageManager>();
  _hpController = FindGauge<HPController>();
  _armorController = FindGauge<ArmorController>();
  mouseLookX = Get<kv_MouseLook>();
  mouseLookY = LookBelow(Owner());
  // The overlays must be found before HideOverlays() can hide them.
  FindOverlays();
  HideOverlays();
  if (_hpController) _hpController->SetHp(0, body_->maxHealth, 0);
  if (_armorController) _armorController->SetArmor(0, 1);
}

void DamageScreen::FindOverlays() {
  if (const FullscreenFX* effects = kv_UtilityHelper::FullscreenFX()) {
    if (effects->WhiteFlash) WhiteFlash = effects->WhiteFlash->Get<Image>();
    if (effects->Damage) DamageFlash = effects->Damage->Get<CanvasGroup>();
    HealingFlash = effects->Healing;
    KillFlash = effects->Kill;
  }
}

// The order matters: a medikit used in ReadButtons() heals in the same frame, and the gauges come
// last so that they show the new health.
void DamageScreen::EachFrame() {
  ReadButtons();
  Heal();
  FadeOverlays();
  ShowGauges();
}

// --- a hit ---

void DamageScreen::ShowHit(const kv_PlayerDamageManager::Hit& hit) {
  if (!body_->DamageEnabled() || body_->health <= 0) return;
  if (hit.flash) {
    // A flash replaces the previous opacity, whereas ordinary hits below add up in m_alpha.
    WhiteFlashAlpha = hit.damage / kFullFlash;
  } else {
    m_alpha += hit.damage * body_->m_UIIntensity;
    ShowEffect(*body_);
  }
  // Falls make no cry, and PlayPainSound() skips a cry while the voice is still busy.
  if (!hit.IsFall() && Random::Shared().Below(0, 100) < kPainPercent) PlayPainSound(*body_);
}

// Shows at most four marks per second, so that they don't cover the screen.
void DamageScreen::ShowAttacker(const kv_PlayerDamageManager::Hit& hit) {
  const bool isSeen = body_->DamageEnabled() && !hit.flash && hit.from != kv_PhotonHelper::LocalName();
  auto* indicator = Get<kv_DamageIndicator>();
  // Leaves out flashes and the player's own hits, which have no attacker to turn to.
  if (!isSeen || !indicator || !Time::Reached(indicatorRestsUntil)) return;
  indicatorRestsUntil = Time::Now() + kIndicatorRest;
  // The field named direction holds a position here: both the marks and LookAt() use it as a
  // point. It changes only when a mark is offered, so the button turns towards the attacker last
  // marked.
  attacker_ = hit.direction;
  indicator->AttackFrom(hit.direction);
}

// --- buttons ---

void DamageScreen::ReadButtons() {
  if (body_->dead) return;
  if (attacker_ && CrossPlatformInputManager::GetButtonDown(kToAttacker)) {
    for (const auto& look : {mouseLookY, mouseLookX}) {
      if (look) look->LookAt(*attacker_);
    }
  }
  if (CrossPlatformInputManager::GetButtonDown("Reverse")) {
    if (mouseLookX) mouseLookX->LookAt(180);
  } else if (CrossPlatformInputManager::GetButtonUp("MedKit")) {
    UseMedKit();
  }
}

void DamageScreen::UseMedKit() {
  // UseSlot() has to be the last test, so that no medikit is spent at full health.
  if (body_->health >= body_->maxHealth || !body_->slots || !body_->slots->UseSlot("MedKit")) return;
  // Adds to the heals still due: a second kit with 3 left makes 8.
  medKitIsUsed += kHealsPerKit;
  medKitTimer = kHealSeconds;  // heal for the first time immediately
  if (!HealingFlash) return;
  HealingFlash->SetActive(true);
  StartTimer("HideHealing", kHealSeconds, 0, &DamageScreen::HideHealing);
}

void DamageScreen::HideHealing() {
  if (HealingFlash) HealingFlash->SetActive(false);
}

void DamageScreen::Heal() {
  // Death cancels the remaining heals, so they can't be applied to a dead body.
  if (body_->dead) medKitIsUsed = 0;
  if (medKitIsUsed == 0) return;
  medKitTimer += Time::FrameTime();
  // Allows one heal per second. As UseMedKit() fills the timer, the five heals of a kit come at
  // about 0, 1, 2, 3 and 4 seconds.
  if (medKitTimer < kHealSeconds) return;
  medKitTimer = 0;
  --medKitIsUsed;
  if (auto* voice = Get<AudioSource>()) voice->PlayOnce(body_->MedKitSound);
  body_->OnPickUp(kHealing);  // called directly, because the event would also report a pickup
}

// --- overlays and gauges ---

void DamageScreen::FadeOverlays() {
  // Lowers the common factor of both overlays at a rate that takes it from 1 to 0 in 0.12 seconds,
  // whatever the frame rate.
  if (body_->dead) visible_ = MoveTowards(visible_, 0, Time::FrameTime() / kClearSeconds);
  const float share = Time::FrameTime() * body_->m_FadeSpeed;
  // Moves towards 0.4 at low health and towards 0 otherwise. With 5 of 100 health the ratio is
  // 0.05 and the red stays; at exactly 10 it fades. An overlay that has already faded out isn't
  // brought back by low health alone.
  if (m_alpha > kUnseen)
    m_alpha = Lerp(m_alpha, body_->health / body_->maxHealth < kLowHealth ? kLowHealthOpacity : 0, share);
  if (DamageFlash) {
    DamageFlash->Owner().SetActive(m_alpha > kUnseen);
    DamageFlash->opacity = std::min(m_alpha, 1.0f) * visible_;  // strong hits raise m_alpha above 1
  }
  WhiteFlashAlpha = Lerp(WhiteFlashAlpha, 0, share);
  if (WhiteFlash) {
    WhiteFlash->Owner().SetActive(WhiteFlashAlpha > kUnseen);
    // Capped like the red overlay, since a flash with more than 100 damage gives a value above 1.
    WhiteFlash->tint = Color::White.WithAlpha(std::min(WhiteFlashAlpha, 1.0f) * visible_);
  }
}

void DamageScreen::HideOverlays() {
  if (WhiteFlash) WhiteFlash->Owner().SetActive(false);
  if (DamageFlash) DamageFlash->Owner().SetActive(false);
  if (KillFlash) KillFlash->SetActive(false);
  HideHealing();
}

// Runs every frame, so the gauges need no notice of changes. The healing time is a fixed 5 while
// heals are due, not the time left.
void DamageScreen::ShowGauges() {
  if (_hpController)
    _hpController->SetHp(body_->health, body_->maxHealth, medKitIsUsed > 0 ? kHealingShown : 0);
  if (_armorController && body_->armor)
    _armorController->SetArmor(body_->armor->CurrentValue, body_->armor->MaxValue());
}
