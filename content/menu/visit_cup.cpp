// For `./run --show Menu/…`: a made-up tournament with other players in it. It exists only in this game's
// memory.
#include "content/menu/visit_cup.h"

#include "game/framework/core/popup_manager.h"
#include "game/menu/tournament/game_on_manager.h"
#include "game/menu/tournament/tournament_results.h"
#include "services/backend/records/player_settings_data.h"

namespace {

// A name, in most entries followed by a picture and a color after commas. The selection puts a
// long name, Arabic and Cyrillic letters, markup in a name and an entry without a picture on the
// board.
constexpr std::array kNames{"Tern,image_killsign_03,FF8A2B",        "WWWWLongNameHere1420",
                            "صقر الليل,image_killsign_15,FFFFFF",   "Зимородок,image_killsign_06,F43F5E",
                            "<size=200>X,image_killsign_13,D946EF", "Oak_77,image_killsign_05,7CB8FF"};
constexpr int kRows = 25, kBest = 48210, kOwnRank = 40;

GameOnManager::MaybeLeaderboard MakeBoard() {
  const auto board = std::make_shared<GameOn::GetMatchLeaderboardResponse>();
  // Names repeat after six rows, so rank 7 is Tern again. The score is divided by the rank: 48210,
  // 24105, 16070 and so on.
  for (int rank = 1; rank <= kRows; ++rank)
    board->leaderboard.push_back({"", {}, kNames[(rank - 1) % kNames.size()], rank, kBest / rank});
  // Rank 40 is beyond the 25 rows, so the player appears in this separate entry, with 48210 / 40 =
  // 1205 points.
  board->currentPlayer = {"", true, GameOnAPI::NickName(), kOwnRank, kBest / kOwnRank};
  return board;
}

void EndWithPrize(const GameOnManager::MaybeLeaderboard& board) {
  auto* results = PopupManager::Instance()->GetRegisteredPopup<PopupTournamentCompletedView>();
  if (!results) return;
  results->OnLeaderboardInfoUpdated(board.get());
  results->matchDetailsResponse.emplace().awardedPrizes = {{"", "", "prize_champion"}};
}

}

void JoinCup(GameOnManager& manager, PlayerSettingsData& profile) {
  profile.Tournament.currentTournament = manager.currentTournamentInfo->tournamentId;
  // Both holders share one board and have it before the event is raised, so listeners read the
  // same data from either.
  manager.leaderboardInfo = GameOnAPI::LeaderboardInfo = MakeBoard();
  manager.OnLeaderboardInfoUpdated.Raise(manager.leaderboardInfo);
  EndWithPrize(manager.leaderboardInfo);
}
