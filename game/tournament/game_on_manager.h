// The tournament that the game offers, and the player's match in it. It sits beside the menu's hub: signs the
// player in at the tournament service when his data has loaded, ends a participation that has lapsed, and
// looks for results that he hasn't seen.
#pragma once

#include "engine/base/date_time.h"
#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "game/tournament/game_on_api.h"

class MainSceneConnection;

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
    DateTime dateEnd, dateStart;  // UTC: local readings go wrong when summer time begins

    bool IsToCome() const;  // exactly one of these three holds
    bool IsRunning() const { return !IsToCome() && !IsOver(); }
    bool IsOver() const;
    bool IsTooLate() const;  // for another match
    TimeSpan UntilStart() const, UntilEnd() const;
  };
  // What a player's name on the board tells: "name,kill sign,colour".
  struct TournamentNicknameData {
    std::string NickName, KillSignImgName = "image_killsign_00", KillSignColor = "00D390";
    static TournamentNicknameData DeserializeJson(const std::string& text);
  };
  using MaybeTournament = std::shared_ptr<const TournamentInfo>;  // replaced as a whole; none: no tournament
  using MaybeLeaderboard = std::shared_ptr<const GameOn::GetMatchLeaderboardResponse>;

  // These outlive the menu, for the match.
  inline static int requiredLevel = 2;       // of players who may enter
  inline static std::string currentMatchId;  // that the player has entered
  // He has left a tournament in which he fought: that its results are to come is told once.
  inline static bool resultsInProcess = false;
  inline static MaybeTournament CurrentTournamentInfo;
  inline static MaybeLeaderboard LeaderboardInfo;  // a failed request leaves the last one

  MaybeTournament currentTournamentInfo;
  MaybeLeaderboard leaderboardInfo;
  Event<MaybeTournament> OnTournamentInfoUpdated;
  Event<MaybeLeaderboard> OnLeaderboardInfoUpdated;

  // True when it goes on loading and will hide the menu's loader itself.
  bool StartGameOn();
  void EnterMatch(std::function<void()> onSuccess, std::function<void()> onError);
  // Counts of 0 aren't asked for. The callback also gets an empty board, as none, but no error.
  void GetLeaderboard(std::function<void(const MaybeLeaderboard&)> onSuccess, int currentPlayerNeighbors,
                      int limit);
  static std::string NickName();  // the player's name at the service, with his kill sign

 protected:
  void WhenCreated() override;

 private:
  void FindTournament();
  void LookForNext();
  void AuthenticatePlayer();
  void GetTournaments(bool upcoming);
  void OnTournaments(const std::vector<GameOn::Tournament>& offered, bool upcoming);
  void GetTournament(const std::string& tournamentId);
  bool UpdateCurrentTournamentInfo(const GameOn::Tournament& tournament);  // false: the game can't play it
  void GetMatches();
  bool CheckTournament();  // false: the participation has lapsed, and the menu is loaded again
  void LookForResults();
  void CheckUnclaimedPrizes(bool noPrizesWon, std::function<void()> onNone);
  void ShowResults(const std::string& matchId);
  void OnError(const GameOnAPIError& error);
  void HideLoading();

  GameOnAPI::OnError Failed();

  inline static std::string knownAs;  // the service shows others this name and sign
  bool gameOnStarted = false;
  bool hidesLoading = false;  // still to be done
  Ref<MainSceneConnection> photonConnection;
};
