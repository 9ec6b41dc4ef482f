/*
 * Implements two countdowns to death that share ShowDeathZone and end in Suicide(). kv_DeathZone
 * is driven by trigger events and a timer that ticks once per second. Refuge has no collider to
 * rely on, so it checks the avatar in each frame and adds up the time itself.
 */
#include "game/match/arena/death_zones.h"

#include "engine/base/text.h"
#include "engine/physics/colliders.h"
#include "engine/time/time.h"
#include "engine/ui/text.h"
#include "game/framework/texts/localization.h"
#include "game/match/bots/reach.h"
#include "game/match/player/player_damage_manager.h"
#include "game/match/player/player_movement.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/room_menu.h"

namespace {

constexpr int kDeathSeconds = 5;
constexpr const char* kCountDown = "CountDown";
constexpr float kPassing = 1;  // seconds without a warning, for players who only jump over a wall

void ShowDeathZone(SceneObject* panel, const std::string& message, int secondsLeft) {
  if (!panel) return;
  panel->SetActive(true);
  if (Text* text = panel->GetBelow<Text>(true))
    text->text =
        Localization::GetValue(message, {}) + Format("<color=red><size=44>{0}</size>s</color>", secondsLeft);
}

}

void kv_DeathZone::WhenCreated() {
  Collider* collider = Get<Collider>();
  if (!collider) return Destroy(this);
  collider->trigger = true;
  if (!KillZoneUI) KillZoneUI = kv_GameManager::KillZone;
}

// Only the avatar's main collider has the tag "Player". Its hit boxes have other tags.
void kv_DeathZone::WhenTriggerEntered(Collider& other) {
  // An entry during a countdown is ignored, so it can't start the count again.
  if (other.Owner().tag != "Player" || TimerRuns(kCountDown)) return;
  const auto* health = other.Owner().Root().Get<kv_PlayerDamageManager>();
  if (!health || health->health <= 0) return;
  inside = &other.Owner().Root();
  StartTimer(kCountDown, 1, 1, &kv_DeathZone::CountDown);
  ShowWarning();
}

void kv_DeathZone::WhenTriggerLeft(Collider& other) {
  if (other.Owner().tag == "Player") Stop();
}

void kv_DeathZone::CountDown() {
  if (!inside) return Stop();  // the player died of something else, so WhenTriggerLeft wasn't called
  // From 5, which WhenTriggerEntered has already shown, the calls go through 4, 3, 2, 1 and 0. The
  // fifth one kills.
  --TimeToDeat;
  ShowWarning();
  if (TimeToDeat > 0) return;
  SceneObject* avatar = FindPlayerRoot(kv_GameManager::m_view);
  if (auto* health = avatar ? avatar->Get<kv_PlayerDamageManager>() : nullptr) health->Suicide();
  Stop();
}

void kv_DeathZone::ShowWarning() {
  ShowDeathZone(KillZoneUI.Get(), CustomMessage, TimeToDeat);
}

void kv_DeathZone::Stop() {
  StopTimer(kCountDown);
  TimeToDeat = kDeathSeconds;
  if (KillZoneUI) KillZoneUI->SetActive(false);
}

void Refuge::EachFrame() {
  SceneObject* avatar = Get<kv_GameManager>()->OurPlayer.Get();
  const auto* movement = avatar ? avatar->Get<kv_PlayerMovement>() : nullptr;
  // Without an active avatar or after the finish, the time is cleared, so the next life starts
  // from zero.
  if (!movement || !movement->ActiveAndEnabled() || Get<kv_RoomMenu>()->IsFinish) {
    isInside_ = false;
    spent_ = 0;
    return Warn(0);
  }
  const bool stands = movement->grounded || movement->m_OnLadder;
  if (stands) isInside_ = IsOutOfReach(*avatar);
  // Three seconds out of reach and then two within it leave one second. The sum never drops below
  // 0.
  spent_ = std::max(spent_ + Time::FrameTime() * (isInside_ ? 1 : -1), 0.0f);
  const bool isTold = isInside_ && spent_ >= kPassing;
  // After 1 second this shows 4, after 4.9 seconds 1. The lower limit of 1 matters for a player in
  // the air, who may pass 5 seconds before landing: 0 would hide the warning.
  Warn(isTold ? std::max(kDeathSeconds - static_cast<int>(spent_), 1) : 0);
  if (!isInside_ || !stands || spent_ < kDeathSeconds) return;
  // Cleared first, so that the next frame doesn't kill again.
  spent_ = 0;
  avatar->Get<kv_PlayerDamageManager>()->Suicide();
}

void Refuge::Warn(int secondsLeft) {
  // This runs in each frame but touches the panel only when the number changes. Otherwise the
  // constant 0 would keep hiding a warning that a kv_DeathZone shows on the same panel.
  if (std::exchange(warnedOf_, secondsLeft) == secondsLeft) return;
  SceneObject* panel = kv_GameManager::KillZone.Get();
  if (secondsLeft > 0) return ShowDeathZone(panel, "gp_out_of_reach", secondsLeft);
  if (panel) panel->SetActive(false);
}
