/*
 * Looks each frame at the front of a map sorted by turn, so the earliest turn holds up the later
 * ones until it is shown, dropped or has waited too long. The static calls look the queue up in
 * the scene, so callers need no reference to it. An entry without a function is a placeholder for
 * an answer that is still expected.
 */
#include "game/hub/popup_queue.h"

#include "engine/input/input.h"
#include "engine/scene/find.h"
#include "engine/time/time.h"
#include "game/framework/core/popup_manager.h"
#include "game/hub/main_scene_connection.h"
#include "game/menu/shell/menu_pages.h"
#include "services/panels/panel.h"

static constexpr double kPatience = 15;  // seconds for an answer
static constexpr double kStill = 2;      // seconds without a touch

void PopupQueue::Add(Turn turn, std::function<void()> show) {
  auto* queue = ::Find<PopupQueue>();
  if (!queue) return show();
  queue->waiting_[turn] = {std::move(show), Time::RealNow()};
}

void PopupQueue::Expect(Turn turn) {
  if (auto* queue = ::Find<PopupQueue>()) queue->waiting_[turn] = {{}, Time::RealNow()};
}

void PopupQueue::Drop(Turn turn) {
  if (auto* queue = ::Find<PopupQueue>()) queue->waiting_.erase(turn);
}

bool PopupQueue::IsFree() {
  const auto* queue = ::Find<PopupQueue>();
  return queue ? queue->IsPlayerFree() : !PopupManager::Instance()->GetUpper();
}

bool PopupQueue::IsPlayerFree() const {
  const auto* pages = Get<MenuPages>();
  return (!pages || pages->IsHome()) && !PopupManager::Instance()->GetUpper() && !Panel::Top() &&
         Get<MainSceneConnection>()->IsIdle();
}

bool PopupQueue::HasStoodStill() {
  const Vec2 before = std::exchange(pointer_, Input::PointerPosition());
  if (Input::AnyHeld() || before != pointer_) lastTouch_ = Time::RealNow();
  return Time::RealReached(lastTouch_ + kStill);
}

void PopupQueue::EachFrame() {
  // Runs even while nothing waits, because it compares the pointer with that of the previous
  // frame; skipped frames would leave lastTouch_ out of date.
  const bool mayOffer = HasStoodStill();
  if (waiting_.empty()) return;
  const auto first = waiting_.begin();
  if (!first->second.show) {
    // An answer expected since second 100 is given up at 115, so that a silent service can't block
    // the later turns.
    if (Time::RealReached(first->second.since + kPatience)) waiting_.erase(first);
  } else if (IsPlayerFree() && (mayOffer || first->first != Turn::Offer)) {
    // The entry leaves the map before the call, so `show` may itself add or drop entries.
    waiting_.extract(first).mapped().show();
  }
}
