// The tournament that the game offers, and the player's match in it. Belongs on the same object as
// MainSceneConnection. When the player's profile has loaded, it signs them in to the tournament service, ends
// their participation if the tournament is over, and looks for results that they haven't seen.
#pragma once

#include "engine/base/date_time.h"
#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "game/account/tournament/game_on_api.h"

class MainSceneConnection;

class GameOnManager : public Component {
 public:
  struct TournamentMetadata {
    std::vector<int> unlockedUniverses{2};  // the loadouts that are allowed
    std::string gameMode = "FFA";
    FIELDS(TournamentMetadata, unlockedUniverses, gameMode)
  };
  struct TournamentInfo {
    std::string tournamentId, title, subtitle, description;
    std::optional<TournamentMetadata> metadata;
    std::vector<GameOn::PrizeBundle> prizeBundles;
    DateTime dateEnd, dateStart;  // UTC, because local times jump when daylight saving time begins

    bool IsToCome() const;  // exactly one of these three is true
    bool IsRunning() const { return !IsToCome() && !IsOver(); }
    bool IsOver() const;
    bool IsTooLate() const;  // true if it ends too soon for another match
    TimeSpan UntilStart() const, UntilEnd() const;
  };
  // The parts of a player's name on the leaderboard: "name,kill sign,colour".
  struct TournamentNicknameData {
    std::string NickName, KillSignImgName = "image_killsign_00", KillSignColor = "00D390";
    static TournamentNicknameData DeserializeJson(const std::string& text);
  };
  using MaybeTournament = std::shared_ptr<const TournamentInfo>;  // null without a tournament
  using MaybeLeaderboard = GameOnAPI::MaybeLeaderboard;

  // These keep their values during a match.
  inline static int requiredLevel = 2;  // the level that players need to enter
  // The player has left a tournament in which they played. The menu then says once that its results will
  // follow.
  inline static bool resultsInProcess = false;
  inline static MaybeTournament CurrentTournamentInfo;
  // Whether the menu may still offer the tournament. It does so once after each start of the game, unless the
  // player has entered or left one before.
  inline static bool showPopupGameMode = true;

  MaybeTournament currentTournamentInfo;
  MaybeLeaderboard leaderboardInfo;
  Event<MaybeTournament> OnTournamentInfoUpdated;
  Event<MaybeLeaderboard> OnLeaderboardInfoUpdated;

  // Returns true if it is still loading. It then hides the menu's loading screen itself.
  bool StartGameOn();
  void EnterMatch(std::function<void()> onSuccess, std::function<void()> onError);
  // Counts of 0 are left out of the request. If the leaderboard is empty, the callback gets null.
  // After an error, it isn't called.
  void GetLeaderboard(std::function<void(const MaybeLeaderboard&)> onSuccess, int currentPlayerNeighbors,
                      int limit);

 protected:
  void WhenCreated() override;

 private:
  void FindTournament();
  void LookForNext();
  void AuthenticatePlayer();
  void GetTournaments(bool upcoming);
  void OnTournaments(const std::vector<GameOn::Tournament>& offered, bool upcoming);
  void GetTournament(const std::string& tournamentId);
  // False if the game doesn't support this kind of tournament.
  bool UpdateCurrentTournamentInfo(const GameOn::Tournament& tournament);
  void GetMatches();
  bool CheckTournament();  // false if the player's tournament is over; this reloads the menu
  void LookForResults();
  void CheckUnclaimedPrizes(bool noPrizesWon, std::function<void()> onNone);
  void ShowResults(const std::string& matchId);
  void OnError(const GameOnAPIError& error);
  void HideLoading();

  GameOnAPI::OnError Failed();

  inline static std::string knownAs;  // the NickName that the service has for the player
  bool gameOnStarted = false;
  int looksForResults = 0;    // how many more times the open menu looks for the last tournament's results
  std::string shownResults;   // the match whose results this menu has shown
  bool hidesLoading = false;  // the menu's loading screen is waiting for this component
  Ref<MainSceneConnection> photonConnection;
};
