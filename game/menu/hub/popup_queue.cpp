/*
 * Holds popups in a map sorted by turn, and each frame considers only the first entry. An entry
 * with a function runs when the player is free on the home page. An entry without one holds back
 * later turns until it is replaced, dropped or too old. The static methods find the queue in the
 * scene and change its entries, while EachFrame shows popups and decides how long the old picture
 * stays over the menu.
 */
#include "game/menu/hub/popup_queue.h"

#include "engine/input/input.h"
#include "engine/picture/screen.h"
#include "engine/scene/find.h"
#include "engine/time/time.h"
#include "engine/ui/button.h"
#include "engine/ui/deliberate.h"
#include "game/framework/core/popup_manager.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/shell/menu_pages.h"
#include "services/panels/panel.h"

static constexpr double kPatience = 15;       // seconds to wait for an answer
static constexpr double kStill = 2;           // seconds without input
static constexpr float kLongestCover = 0.5f;  // seconds

// Popups from the queue appear by themselves. The player may be about to press something else.
static void ProtectFromHaste(const PopupView& popup) {
  With<Deliberate>(popup.Owner());  // for the back key
  for (const Button* button : popup.Owner().GetAllBelow<Button>(true)) button->With<Deliberate>();
}

void PopupQueue::Add(Turn turn, std::function<void()> show) {
  auto* queue = ::Find<PopupQueue>();
  if (!queue) return show();
  // Also removes the empty entry that Expect left, so the answer takes the place of its own
  // request.
  queue->Forget(turn);
  queue->waiting_.emplace(turn, Waiting{std::move(show), Time::RealNow()});
}

void PopupQueue::Expect(Turn turn) {
  KeepPicture();  // the service often answers immediately
  auto* queue = ::Find<PopupQueue>();
  if (!queue) return;
  queue->Forget(turn);
  queue->waiting_.emplace(turn, Waiting{{}, Time::RealNow()});
}

void PopupQueue::Drop(Turn turn) {
  if (auto* queue = ::Find<PopupQueue>()) queue->Forget(turn);
}

void PopupQueue::Forget(Turn turn) {
  // A reward that already has its function survives. Two rewards added in a row therefore both
  // stay, and Drop removes only a reward that is still expected.
  std::erase_if(waiting_, [turn](const auto& waiting) {
    const bool staysDue = turn == Turn::Reward && waiting.second.show;
    return waiting.first == turn && !staysDue;
  });
}

bool PopupQueue::IsFree() {
  const auto* queue = ::Find<PopupQueue>();
  return queue ? queue->IsPlayerFree() : !PopupManager::Instance()->GetUpper();
}

// Looks at the first entry only. An Offer there doesn't cover the menu, because it may have to
// wait until the player keeps still.
bool PopupQueue::CoversMenu() {
  const auto* queue = ::Find<PopupQueue>();
  return queue && !queue->waiting_.empty() && queue->waiting_.begin()->first < Turn::Offer &&
         queue->coverSeconds_ > 0 && queue->IsPlayerFree();
}

void PopupQueue::KeepLoadingScreen() {
  KeepPicture();
  auto* queue = ::Find<PopupQueue>();
  if (!queue) return;
  queue->keepsLoading_ = true;
  queue->coverSeconds_ = kLongestCover;
}

bool PopupQueue::IsPlayerFree() const {
  const auto* pages = Get<MenuPages>();
  return (!pages || pages->IsHome()) && !PopupManager::Instance()->GetUpper() && !Panel::Top() &&
         Get<MainSceneConnection>()->IsIdle();
}

// Only counts time in the menu: after a loading screen, the player may already be moving to a button.
bool PopupQueue::HasStoodStill() {
  // Stores the new position and returns the one from the frame before, so that any movement
  // restarts the two seconds.
  const Vec2 before = std::exchange(pointer_, Input::PointerPosition());
  if (Input::AnyHeld() || before != pointer_ || !IsPlayerFree()) lastTouch_ = Time::RealNow();
  return Time::RealReached(lastTouch_ + kStill);
}

void PopupQueue::EachFrame() {
  // Must come first, so that a popup opened here is already on top when the cover time is set
  // below.
  ShowNext(HasStoodStill());
  coverSeconds_ -= Time::SeenFrameTime();
  if (!PopupManager::Instance()->GetUpper()) {
    showsNews_ = showsNews_ && CoversMenu();
  } else if (showsNews_) {
    // Refilled in each frame while the popup is open, so the half second only starts to run down
    // when it closes.
    coverSeconds_ = kLongestCover;
  }
  // Ends as soon as a popup is on top, because CoversMenu is false then.
  keepsLoading_ = keepsLoading_ && CoversMenu();
  if (keepsLoading_) KeepPicture();
}

void PopupQueue::ShowNext(bool mayOffer) {
  if (waiting_.empty()) return;
  const auto first = waiting_.begin();
  if (!first->second.show) {
    // An entry expected at second 100 is given up at second 115. The one behind it gets its chance
    // in the next frame.
    if (Time::RealReached(first->second.since + kPatience)) waiting_.erase(first);
  } else if (IsPlayerFree() && (mayOffer || first->first != Turn::Offer)) {
    // Takes the entry out before the call, because the function may add or drop entries itself.
    // The extracted node keeps the function alive until it returns.
    waiting_.extract(first).mapped().show();
    const PopupView* popup = PopupManager::Instance()->GetUpper();
    if (!popup) return;
    showsNews_ = true;
    ProtectFromHaste(*popup);
  }
}
