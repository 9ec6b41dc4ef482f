#include "game/match/rules/afk_detect.h"

#include "engine/base/text.h"
#include "engine/input/input.h"
#include "engine/time/time.h"
#include "engine/ui/canvas.h"
#include "engine/ui/frame_label.h"
#include "game/framework/platform/platform_util.h"
#include "game/framework/texts/localization.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/loading_match.h"
#include "game/match/rules/room_menu.h"
#include "game/match/rules/utility_helper.h"
#include "services/rooms/client.h"

namespace {

constexpr float kIdleWarning = 10;      // seconds before an idle player is removed
constexpr Color kWarning{1, 0.65f, 0};  // orange

}

void kv_AFKDectect::WhenStarted() {
  m_lastInputTime = Time::Now();
}

// While the window captures the pointer, its position doesn't change, so this also checks the mouse's
// movement.
bool kv_AFKDectect::HasInput() {
  const Vec2 before = std::exchange(oldMousePosition, Input::PointerPosition());
  return Input::AnyHeld() || !Input::Touches().empty() || Input::MouseMovement() != Vec2(0) ||
         Input::Axis("Horizontal") != 0 || Input::Axis("Vertical") != 0 || before != oldMousePosition;
}

// Returns true while the player has nothing to do: before the match starts, after its end, and after dying in
// a match against monsters, where they must wait for the end to get their reward.
bool kv_AFKDectect::CanOnlyWait() const {
  const auto* menu = Get<kv_RoomMenu>();
  if (!menu) return false;
  return menu->IsFinish || (menu->loadingMatch && menu->loadingMatch->Owner().ActiveSelf()) ||
         (menu->isPlaying && !kv_GameManager::isAlive && GetGameMode() == GameMode::GV);
}

void kv_AFKDectect::EachFrame() {
  if (HasInput() || CanOnlyWait() || !Rooms::InRoom()) m_lastInputTime = Time::Now();
  const auto left = static_cast<float>(m_lastInputTime + m_AFKTime - Time::Now());
  if (left < kIdleWarning) {
    // As wide as the longest translation. The plate keeps it readable in front of any wall.
    const Vec2 middle = glm::floor(Screen::Size() / 2.0f);
    const Rect line{middle.x - 210, middle.y - 100, 420, 30};
    FrameLabel({line.x - 12, line.y - 4, line.width + 24, line.height + 8}, " ", kWarning, true);
    kv_UtilityHelper::ShadowLabel(line, Format(Localization::GetValue("gp_idle", {}), std::max(left, 0.0f)),
                                  kWarning);
  }
  if (left >= 0) return;
  m_lastInputTime = Time::Now();  // show it once: leaving the room takes a few frames
  PlatformUtil::ShowAlert("", Localization::GetValue("gp_was_idle", {}));
  Rooms::Leave();
}
