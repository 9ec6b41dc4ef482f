/*
 * Fills the tournament page: ranked rows, the player's own row and the prize tiles. On opening,
 * the controller first draws what the manager already holds, then listens for updates and requests
 * a new leaderboard last, so the answer finds its listeners in place. Updates run through the same
 * two handlers as the first drawing. The leaderboard handler works out the score that counts as
 * full scale and hands it to SetData for each row.
 */
#include "game/menu/tournament/leaderboards_tournament.h"

#include "engine/ui/image.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/shell/menu_hud_switcher.h"
#include "game/menu/tournament/tournament_results.h"
#include "game/widgets/player_sign.h"
#include "game/widgets/tournament_badge.h"
#include "services/rooms/client.h"

namespace {

constexpr int kRows = 25;                 // also the requested number; the last row's score counts as 100 %
constexpr std::size_t kLongestName = 20;  // characters; other players' names may be of any length

// Cuts by code points, not bytes, so a multi-byte character isn't split. A name of 23 code points
// keeps the first 20; one of 12 stays whole.
std::string Shortened(const std::string& name) {
  return FromCodePoints(ToCodePoints(name).substr(0, kLongestName));
}

}

void LeaderboardTournamentItem::SetData(const GameOn::LeaderboardItem& entry, int score100) {
  const bool isOwn = entry.isCurrentPlayer.value_or(false);
  // The JSON also carries the kill sign. The own row reads it from GameOnAPI, so it works even
  // with the blank entry that OnLeaderboardInfoUpdated may pass.
  const auto player = GameOnManager::TournamentNicknameData::DeserializeJson(isOwn ? GameOnAPI::NickName()
                                                                                   : entry.playerName);
  badge->Show(entry, score100);
  bgMe->SetActive(isOwn);
  nickname->text = Shortened(isOwn ? Rooms::LocalPlayer()->nickname : player.NickName);
  ShowKillSign(killsign, player.KillSignImgName, player.KillSignColor);
}

// --- the page ---

void LeaderboardsTournamentController::OnCreate() {
  gameOnManager = Owner().Root().Get<GameOnManager>();
  photonConnection = Owner().Root().Get<MainSceneConnection>();
}

void LeaderboardsTournamentController::_OnEnable() {
  LeaderboardsTournamentView& view = View();
  view.scrollRect->SetVerticalPosition(1);
  view.OnBattleNowBtnClickEvent.Hear(this, &LeaderboardsTournamentController::OnBattleNowClick);
  view.OnTournamentRewardsBtnClickEvent.Hear(this,
                                             &LeaderboardsTournamentController::OnTournamentRewardsBtnClick);
  OnTournamentInfoUpdated(gameOnManager->currentTournamentInfo);
  OnLeaderboardInfoUpdated(gameOnManager->leaderboardInfo);
  gameOnManager->OnTournamentInfoUpdated.Hear(this,
                                              &LeaderboardsTournamentController::OnTournamentInfoUpdated);
  gameOnManager->OnLeaderboardInfoUpdated.Hear(this,
                                               &LeaderboardsTournamentController::OnLeaderboardInfoUpdated);
  gameOnManager->GetLeaderboard({}, 0, kRows);
}

// Without an answer, keeps the old rows.
void LeaderboardsTournamentController::OnLeaderboardInfoUpdated(const GameOnManager::MaybeLeaderboard& info) {
  // With 25 or more entries this is the score at index 24; with 24 entries it's 0. The size check
  // also keeps the index inside the list.
  const int score100 =
      info && std::ssize(info->leaderboard) >= kRows ? info->leaderboard[kRows - 1].score : 0;
  // A player without an entry still gets a row, from a default item. The flag makes SetData use
  // the local name and show the marker, whatever the service sent.
  GameOn::LeaderboardItem own;
  if (info && info->currentPlayer) own = *info->currentPlayer;
  own.isCurrentPlayer = true;
  View().leaderboardItemMe->SetData(own, score100);
  if (!info) return;
  // Guards first(), which needs a count within the list: 30 entries give 25 rows, 7 give 7.
  const auto count = std::min<std::size_t>(info->leaderboard.size(), kRows);
  View().LeaderboardItems.Fit(std::span(info->leaderboard).first(count),
                              [score100](auto& row, const auto& entry) { row.SetData(entry, score100); });
}

void LeaderboardsTournamentController::OnTournamentInfoUpdated(
    const GameOnManager::MaybeTournament& tournament) {
  // Without a tournament the previous key stays, while the prizes become an empty list.
  if (tournament) Get<MenuHUDSwitcher>()->categoryKey = tournament->title;
  View().prizes.Fit(PrizesOf(tournament), [](PrizePreview& tile, const TournamentRewardData& prize) {
    tile.image->sprite = prize.itemSprite;
    tile.ranks->text = prize.Ranks();
  });
}

void LeaderboardsTournamentController::OnBattleNowClick() {
  photonConnection->BattleNow();
}

void LeaderboardsTournamentController::OnTournamentRewardsBtnClick() {
  ShowPopup<PopupTournamentRewardsView>();
}
