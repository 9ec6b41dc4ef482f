/*
 * Watches the local player during a match and measures frames. Idle players are warned and then
 * leave the room; players in a death zone, or standing where monsters can't reach them, get a
 * countdown and then die. Both countdowns write to the same panel of kv_GameManager unless a zone
 * has its own, so each must hide it only when its own warning ends. The rest reads a player's
 * team, averages the frame rate and tells the platform kinds apart.
 */
#include "game/match/match_components.h"

#include "engine/base/text.h"
#include "engine/input/input.h"
#include "engine/navigation/nav_mesh.h"
#include "engine/physics/colliders.h"
#include "engine/scene/find.h"
#include "engine/time/time.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text.h"
#include "game/framework/platform/platform_util.h"
#include "game/framework/services/localization.h"
#include "game/framework/services/utility_helper.h"
#include "game/match/game_manager.h"
#include "game/match/loading_match.h"
#include "game/match/room_menu.h"
#include "game/player/player_damage_manager.h"
#include "game/player/player_movement.h"
#include "game/player/player_settings.h"
#include "services/device/device.h"
#include "services/rooms/client.h"
#include "services/rooms/network_view.h"

namespace {

constexpr float kIdleWarning = 10;      // seconds before an idle player is sent home
constexpr Color kWarning{1, 0.65f, 0};  // orange
constexpr int kDeathSeconds = 5;
constexpr const char* kCountDown = "CountDown";
constexpr float kRootHeight = 0.9f;  // of a monster above the ground
constexpr float kClaws = 1.98f;      // metres from root to root: at 2 it strikes, or just doesn't
constexpr float kPassing = 1;        // seconds: who only jumps over a wall reads no warning

void ShowDeathZone(SceneObject* panel, const std::string& message, int secondsLeft) {
  if (!panel) return;
  panel->SetActive(true);
  if (Text* text = panel->GetBelow<Text>(true))
    text->text =
        Localization::GetValue(message, {}) + Format("<color=red><size=44>{0}</size>s</color>", secondsLeft);
}

}

// --- idle players ---

void kv_AFKDectect::WhenStarted() {
  // Without this, the time would count from zero, and a player who joins late would be idle at
  // once.
  m_lastInputTime = Time::Now();
}

// While the window holds the pointer, only the mouse's movement tells that somebody looks around.
bool kv_AFKDectect::HasInput() {
  // Stored before the tests, because they stop at the first true one and would otherwise leave an
  // old position for the next frame.
  const Vec2 before = std::exchange(oldMousePosition, Input::PointerPosition());
  return Input::AnyHeld() || !Input::Touches().empty() || Input::MouseMovement() != Vec2(0) ||
         Input::Axis("Horizontal") != 0 || Input::Axis("Vertical") != 0 || before != oldMousePosition;
}

// Before the match nobody has anything to do. Against the monsters the dead can only watch, and at the end
// they are rewarded.
bool kv_AFKDectect::CanOnlyWait() const {
  const auto* menu = Get<kv_RoomMenu>();
  if (!menu) return false;
  return (menu->loadingMatch && menu->loadingMatch->Owner().ActiveSelf()) ||
         (menu->isPlaying && !kv_GameManager::isAlive && GetGameMode() == GameMode::GV);
}

// Any input, a phase of mere waiting or being outside a room restarts the time. With 40 seconds
// allowed, the label appears after 30 seconds and the player leaves after 40.
void kv_AFKDectect::EachFrame() {
  if (HasInput() || CanOnlyWait() || !Rooms::InRoom()) m_lastInputTime = Time::Now();
  const auto left = static_cast<float>(m_lastInputTime + m_AFKTime - Time::Now());
  if (left < kIdleWarning) {
    const Vec2 middle = glm::floor(Screen::Size() / 2.0f);
    kv_UtilityHelper::ShadowLabel({middle.x - 180, middle.y - 100, 360, 30},
                                  Format(Localization::GetValue("gp_idle", {}), std::max(left, 0.0f)),
                                  kWarning);
  }
  if (left >= 0) return;
  // The alert is shown once, but leaving is requested in each frame until the time restarts.
  if (!std::exchange(wasTold, true)) PlatformUtil::ShowAlert("", Localization::GetValue("gp_was_idle", {}));
  Rooms::Leave();
}

// --- where nobody may go ---

void kv_DeathZone::WhenCreated() {
  Collider* collider = Get<Collider>();
  // A zone without a collider could never be entered, so the component removes itself.
  if (!collider) return Destroy(this);
  collider->trigger = true;
  if (!KillZoneUI) KillZoneUI = kv_GameManager::KillZone;
}

// An avatar has more colliders than its own: the hit boxes, which have other tags.
void kv_DeathZone::WhenTriggerEntered(Collider& other) {
  // A running countdown isn't restarted when another collider with this tag enters.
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

// Counts down from 5, so the fifth call reaches 0 and kills the player. Leaving the zone earlier
// ends it through Stop.
void kv_DeathZone::CountDown() {
  if (!inside) return Stop();  // he has died of something else, and leaves no zone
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
  // The next entry must start with the full time again.
  TimeToDeat = kDeathSeconds;
  if (KillZoneUI) KillZoneUI->SetActive(false);
}

// Adds up the time spent out of the monsters' reach. Coming back lowers the sum at the same speed
// instead of clearing it, so stepping out briefly doesn't restart the countdown.
void Refuge::EachFrame() {
  SceneObject* avatar = Get<kv_GameManager>()->OurPlayer.Get();
  const auto* movement = avatar ? avatar->Get<kv_PlayerMovement>() : nullptr;
  if (!movement || !movement->ActiveAndEnabled() || Get<kv_RoomMenu>()->IsFinish) {
    isInside_ = false;
    spent_ = 0;
    return Warn(0);
  }
  const bool stands = movement->grounded || movement->m_OnLadder;
  // Judged only on the ground or a ladder; during a jump the last result holds. Lowering the
  // avatar's position by the root height gives the same distance as measuring to a monster's root
  // above the mesh. Without a mesh, no place counts as out of reach.
  if (stands)
    isInside_ = NavMesh::Current() && !NearestOnMesh(avatar->Position() - kUp * kRootHeight, kClaws);
  spent_ = std::max(spent_ + Time::FrameTime() * (isInside_ ? 1 : -1), 0.0f);
  const bool isTold = isInside_ && spent_ >= kPassing;
  // After 1 second it shows 4, after 4.2 seconds 1. The lower limit of 1 matters in a jump: the
  // time may pass 5 seconds there, but death waits for the landing.
  Warn(isTold ? std::max(kDeathSeconds - static_cast<int>(spent_), 1) : 0);
  if (!isInside_ || !stands || spent_ < kDeathSeconds) return;
  // Cleared first, so the next frame doesn't kill again.
  spent_ = 0;
  avatar->Get<kv_PlayerDamageManager>()->Suicide();
}

void Refuge::Warn(int secondsLeft) {
  // Only changes reach the panel. Otherwise the 0 of each normal frame would hide the warning of a
  // kv_DeathZone that uses the same panel.
  if (std::exchange(warnedOf_, secondsLeft) == secondsLeft) return;
  SceneObject* panel = kv_GameManager::KillZone.Get();
  if (secondsLeft > 0) return ShowDeathZone(panel, "gp_out_of_reach", secondsLeft);
  if (panel) panel->SetActive(false);
}

// Needs a kv_PlayerSettings, whose team is read once at the start.
void kv_CTFPlayerLogic::WhenStarted() {
  m_settings = Get<kv_PlayerSettings>();
  m_PlayerTeam = m_settings->m_Team;
  isLocal = View()->IsControlled();
}

// --- frames ---

void kv_FrameRate::WhenStarted() {
  timeleft = updateInterval;
}

void kv_FrameRate::EachFrame() {
  if (!TextUI) return Destroy(this);
  // A frame without duration, as in a stopped game, would divide by zero below.
  if (Time::FrameTime() <= 0) return;
  timeleft -= Time::FrameTime();
  // Averages the rates of the single frames: 0.02 and 0.01 seconds at normal speed give 50 and
  // 100, so 75 is shown. The time scale cancels out slow motion.
  accum += Time::Scale() / Time::FrameTime();
  ++frames;
  if (timeleft <= 0) {
    framerate = Format("{0:000}", accum / static_cast<float>(frames));
    timeleft = updateInterval;
    accum = 0;
    frames = 0;
  }
  TextUI->text = "FPS: <color=orange>" + framerate + "</color>";
}

std::string kv_ApplicationDataManager::FrameRate() {
  // At least 1, so the division below never meets a zero. 0.0172 seconds become 17 ms, and 1000 /
  // 17 gives 58 in whole numbers.
  const int milliseconds = std::max(RoundToInt(Time::SmoothFrameTime() * 1000), 1);
  return Format("{0} ({1}ms)", 1000 / milliseconds, milliseconds);
}

bool kv_ApplicationDataManager::IsDesktop() {
  const Platform platform = Device::Facts().platform;
  return platform == Platform::MacOS || platform == Platform::Windows;
}

bool kv_ApplicationDataManager::IsMobile() {
  const Platform platform = Device::Facts().platform;
  return platform == Platform::Android || platform == Platform::IPhone;
}
