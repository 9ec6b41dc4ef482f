// The tournament that the game offers, and the player's match in it.
#pragma once

#include "engine/base/date_time.h"
#include "engine/scene/component.h"
#include "services/tournaments/records.h"

class GameOnManager : public Component {
 public:
  struct TournamentMetadata {
    std::vector<int> unlockedUniverses{2};  // the loadouts that may be used in it
    std::string gameMode = "FFA";
    FIELDS(TournamentMetadata, unlockedUniverses, gameMode)
  };
  struct TournamentInfo {
    std::string tournamentId, title, subtitle, description;
    std::optional<TournamentMetadata> metadata;
    std::vector<GameOn::PrizeBundle> prizeBundles;
    DateTime dateEnd, dateStart;  // local time
  };
  using MaybeTournament = std::shared_ptr<const TournamentInfo>;  // replaced as a whole; none: no tournament
  using MaybeLeaderboard = std::shared_ptr<const GameOn::GetMatchLeaderboardResponse>;

  // These outlive the menu, for the match.
  inline static int requiredLevel = 2;       // of players who may enter
  inline static std::string currentMatchId;  // that the player has entered
  inline static MaybeTournament CurrentTournamentInfo;
  inline static MaybeLeaderboard LeaderboardInfo;  // none after a failed request

  MaybeTournament currentTournamentInfo;

  // True when it goes on loading and will hide the menu's loader itself.
  bool StartGameOn();
  void EnterMatch(std::function<void()> onSuccess, std::function<void()> onError);
};
