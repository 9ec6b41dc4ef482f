/*
 * Fills the page with the 25 highest ratings and, if the local player isn't among them, with the
 * players around them. A timer repeats the first request until the list arrives. That answer stops
 * the timer, is copied into `top` and may lead to a second request, whose answer goes into
 * `around`. Both end in Fill, which rebuilds the rows from the two vectors and then decides
 * whether the copy of the player's own row is needed.
 */
#include "game/menu/social/league_ranking.h"

#include "engine/picture/screen.h"
#include "engine/ui/scroll_view.h"
#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "game/menu/hub/main_scene_connection.h"

namespace Leagues {

namespace {

constexpr int kPlaces = 25, kNeighbours = 5;
constexpr int kAskAgain = 2, kPatience = 10;  // seconds
constexpr const char* kStatistic = "Rating";
constexpr const char* kAsking = "AskForTop";
constexpr const char* kChecking = "CheckPlayers";

}

void LeaderboardsController::_OnEnable() {
  PlayFabManager::Instance()->PlayFabGameService().OnLeaderboardListLoaded.Hear(
      this, &LeaderboardsController::OnLeaderboardListLoaded);
  View().OnBtnBattleClickEvent.Hear(this, &LeaderboardsController::OnBattleBtn);
  View().scrollRect->OnChanged.Hear(this, &LeaderboardsController::OnScrollChanged);
  View().scrollRect->SetVerticalPosition(1);
  top.clear();
  questions = 0;
  OnScrollChanged();
  // Repeated, because the service ignores requests while it answers another one.
  StartTimer(kAsking, 0, kAskAgain, &LeaderboardsController::AskForTop);
}

void LeaderboardsController::_OnDisable() {
  // Set on leaving rather than on the answer, so both requests of the first successful visit still
  // pass false.
  isAnswered = isAnswered || !top.empty();
  StopTimer(kAsking);
  StopTimer(kChecking);
}

void LeaderboardsController::AskForTop() {
  KeepPicture();  // the service often answers immediately
  // The counter starts at 0, so the first five requests give 0 to 8 seconds and show `loading`.
  // The sixth gives 10 and switches to `failed`, but the timer goes on asking.
  const bool isSilent = questions++ * kAskAgain >= kPatience;
  View().loading->SetActive(!isSilent);
  View().failed->SetActive(isSilent);
  PlayFabManager::Instance()->PlayFabGameService().GetLeaderboard(kStatistic, 0, kPlaces, isAnswered);
}

void LeaderboardsController::OnLeaderboardListLoaded(
    const std::string& statName, const std::shared_ptr<std::vector<LeaderboardEntry>>& entries,
    bool aroundPlayer, bool isFriends) {
  if (statName != kStatistic || isFriends || !entries) return;
  if (!aroundPlayer) {
    StopTimer(kAsking);
    top = *entries;
    // Cleared before the request below, because its answer can arrive within that call and would
    // be lost if this came later.
    around.clear();
    if (std::ranges::find(top, Own::Id(), &LeaderboardEntry::playFabId) == top.end())
      PlayFabManager::Instance()->PlayFabGameService().GetLeaderboardAroundPlayer(kStatistic, Own::Id(),
                                                                                  kNeighbours, isAnswered);
  } else if (!top.empty()) {
    // Positions count from 0: with 25 entries in `top`, a neighbour at 24 is dropped as already
    // listed and one at 25 stays.
    const auto isListed = [this](const LeaderboardEntry& one) { return one.position < std::ssize(top); };
    around = *entries;
    std::erase_if(around, isListed);
  }
  Fill();
}

// Shows the players around the local player between two separators.
void LeaderboardsController::Fill() {
  // Points into `top` and `around`, so neither may change while the lines are in use. Null stands
  // for a separator.
  std::vector<const LeaderboardEntry*> lines;
  for (const auto& entry : top) lines.push_back(&entry);
  if (!around.empty()) {
    lines.push_back(nullptr);
    for (const auto& entry : around) lines.push_back(&entry);
    lines.push_back(nullptr);
  }
  View().loading->SetActive(false);
  View().failed->SetActive(false);
  View().rows.Fit(lines, [this](LeaderboardItem& row, const LeaderboardEntry* entry) {
    if (!entry) return row.SetSeparator();
    row.SetData(*entry, 0);
    if (row.IsMe()) View().leaderboardItemMe->SetData(*entry, 0);
  });
  StartTimer(kChecking, 0, 2, &LeaderboardsController::CheckPlayers);
  OnScrollChanged();
}

void LeaderboardsController::OnScrollChanged() {
  const auto rows = View().rows.Shown();
  const auto own = std::ranges::find_if(rows, [](const auto& row) { return row->IsMe(); });
  // Compares the centre of the row, so the copy stays hidden while at least half of the row is
  // visible, and also when the row has left the list at the top.
  const bool isBelow = own != rows.end() && ScreenRectOf((*own)->Owner()).Centre().y <
                                                ScreenRectOf(View().scrollRect->Owner()).Min().y;
  View().leaderboardItemMe->Owner().SetActive(isBelow);
}

void LeaderboardsController::CheckPlayers() {
  LeaderboardItem::RequestNext(View().rows.Shown());
}

void LeaderboardsController::OnBattleBtn() {
  Owner().Root().Get<MainSceneConnection>()->BattleNow();
}

}
