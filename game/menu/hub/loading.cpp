/*
 * Fills a loading screen's bar by elapsed time rather than real progress, and picks the picture
 * for the game mode screens. Enabling draws a random filling time, and EachFrame then steps from
 * waiting to full. A full bar hides nothing; MainSceneConnection does that. isShown makes sure
 * that CoverScreen(false) only follows an earlier CoverScreen(true).
 */
#include "game/menu/hub/loading.h"

#include "engine/base/random.h"
#include "engine/time/time.h"
#include "engine/ui/canvas.h"
#include "engine/ui/canvas_group.h"
#include "game/account/connection_popups.h"
#include "game/account/own.h"
#include "game/account/purchases/purchase_context.h"
#include "game/framework/platform/ads_manager.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/widgets/replay_kit.h"

namespace {

constexpr float kShortestDuration = 0.1f;

// True while the store, an advert or a recording uses the screen.
bool IsSideTask() {
  const auto* purchases = OrvantaPurchaseContext::Instance();
  return purchases->IsPurchasingDelay() || purchases->IsPurchasing() || AdsManager::Instance()->IsShowing() ||
         ReplayKitManager::Instance()->IsStartsRecording();
}

}

void Loading::WhenEnabled() {
  isShown = !MainSceneConnection::IsDisconnected && !MainSceneConnection::showGameModeLoading;
  if (!isShown) return Owner().SetActive(false);
  time = 0;
  animationState = State::Waiting;
  ShowLoading(!IsSideTask());
  // With the defaults, this gives 1.5 to 2.5 s. The lower bound keeps the divisor in EachFrame
  // above zero even if scatter reaches duration.
  currentDuration =
      std::max(Random::Shared().Between(duration - scatter, duration + scatter), kShortestDuration);
  progressImage->fill = 0;
  CoverScreen(true);
}

void Loading::WhenDisabled() {
  if (isShown) CoverScreen(false);
}

void Loading::ShowLoading(bool isMain) {
  _main->SetActive(isMain);
  _additional->SetActive(!isMain);
}

void Loading::EachFrame() {
  time += Time::FrameTime();
  if (animationState == State::Waiting && time >= startAnimationTime) {
    // Counts the filling from zero; otherwise the bar would start with the waiting time already in
    // it.
    time = 0;
    animationState = State::Filling;
  } else if (animationState == State::Filling) {
    progressImage->fill = std::min(time / currentDuration, 1.0f);
    if (progressImage->fill >= 1) animationState = State::Full;
  }
}

void LoadingGameMode::ShowLoading() {
  Owner().SetActive(true);
  isTournament = Own::IsInTournament();
  careerGO->SetActive(!isTournament);
  tournamentGO->SetActive(isTournament);
}
