// Controls a match for the local player: the panel for choosing equipment, spawning, the sorted player lists,
// and leaving. Belongs on the match's root object, next to kv_GameManager and kv_RoundTime.
#pragma once

#include "game/match/rules/photon_helper.h"
#include "services/backend/records/player_settings_data.h"

class GamePlayHUDController;
class LoadingMatch;
class PauseController;
class ResultsController;
class SettingsController;
class SpectatorController;
class WidgetAnimator;
class kv_Crosshair;
class kv_GameManager;
class kv_RoundTime;
struct MatchResultsInfo;

class kv_RoomMenu : public kv_PhotonHelper {
 public:
  using PlayerList = std::vector<PlayerPtr>;  // bots are listed as players, too, with actorNumber 0

  // Set when the scene is built.
  Ref<GamePlayHUDController> GamePlayHUD;
  Ref<PauseController> PausePanel;
  Ref<ResultsController> ResultsPanel;
  Ref<SpectatorController> Spectator;
  Ref<SceneObject> PlayerControls;  // the root of the touch controls
  Ref<WidgetAnimator> fadeBlack;
  Ref<LoadingMatch> loadingMatch;  // null: the panel opens immediately
  std::string LeftRoomReturnScene = "MainScene";
  float deployAfter = 20;    // seconds until the player is deployed automatically
  bool RotateCamera = true;  // turns the overview camera while the player isn't in play
  float RotSpeed = 5;        // degrees per second

  // The sorted lists, updated in each physics step until the match has finished.
  PlayerList Playerlist;                   // all players, in modes without teams
  PlayerList Playerlist1, Playerlist2;     // the local player's team, and the other one
  int Team_1_Score = 0, Team_2_Score = 0;  // the scores of these teams
  std::shared_ptr<MatchResultsInfo> MatchResults;

  bool isPlaying = false;        // the local avatar is in play
  bool showMenu = true;          // the panel is open
  bool IsFinish = false;         // the match has finished
  bool AllowSpawnPlayer = true;  // whether to deploy the player automatically when the time is up
  float RespawnIn = 0;           // how many seconds the player must wait the next time the panel opens
  bool RequestLeft = false;      // the player is leaving the match

  Ref<kv_GameManager> GameManager() const { return GM; }
  Ref<kv_RoundTime> RoundTime() const { return roundTime; }
  Ref<SettingsController> Settings() const;  // may be null
  bool IsTutor() const;

  PlayerPtr FindListed(const std::string& nickname) const;  // searches the sorted lists; null if not found
  PlayerList GetPlayerListByTeam(Team team, bool withBots) const;
  int GetPlayerInDeltaCount() const;  // this one and the next include bots, and count at each call
  int GetPlayerInReconCount() const;
  static int GetRoomScore(Team team);
  // Both return a negative number if `a` is placed before `b`.
  static int GetSortPlayerByScore(const PlayerPtr& a, const PlayerPtr& b);
  static int GetSortPlayerByKills(const PlayerPtr& a, const PlayerPtr& b);

  void ShowPause();
  void ShowPausePanel();
  void Stop();        // call this when the local avatar dies
  void LeftOfRoom();  // leaves the match
  // Fades the screen out and returns to the menu. `updateData` reloads the account first.
  void FadeOut(bool updateData);
  // Adds the players met in this match, and keeps the last 25.
  void ApplyRecentPlayers(PlayerSettingsData& profile);

 protected:
  void WhenCreated() override;
  void WhenStarted() override;
  void EachFrame() override;
  void EachPhysicsStep() override;
  void WhenPlayerJoined(const PlayerPtr& player) override;
  void WhenPlayerLeft(const PlayerPtr& player) override;
  void WhenRoomLeft() override;

 private:
  // The panel.
  Routine SpawnBots();
  Routine UseQuitButton();
  void ReadPauseButton();
  void CountDown();
  bool WantsToPlay() const;
  void Deploy();
  void ReportDeployment();
  void ComeToLife();
  void ReadScoreBoardButton();
  bool HasScores() const;
  void TurnOverview() const;
  void HidePanel();
  void SwitchResults(bool inPlay);
  void ShowHud(bool shown);
  void OnTutorSettingsBackBtnClick();

  // The lists.
  void Refresh(PlayerList& list, Team team, int seats);
  void ListTeam(Team team, bool withBots, PlayerList& list) const;
  void ListBots(Team team, PlayerList& list) const;

  // Leaving.
  static bool IsTournament();
  void QuitMatch();
  Routine FadeOutC(bool updateData);
  void RefreshData();
  void GoHome();
  Routine LoadRoomReturnScene();
  void CheckPlayersForTournament();
  Routine FinishMatchWithDelay();
  void CheckRecentPlayers(const PlayerPtr& player = {});
  void CheckRecentPlayer(const PlayerPtr& player);
  void SetRecentPlayers(std::function<void()> onCompleted);

  Ref<kv_GameManager> GM;
  Ref<kv_RoundTime> roundTime;
  Ref<kv_Crosshair> _crossHair;
  PlayerList recentPlayers;   // the players met in this match, including those who have left
  RoutineHandle lonePlayer_;  // ends a tournament match if all others have left
  // Seconds; both count down to -1, so that 0 stays visible for a second.
  float respawnInTimeout = 0, deployTimeout = 0;
  bool canUseQuitButton = true;          // false for the first second of the panel after a death
  bool isTrackEventStartBattle = false;  // whether the start of the battle has been reported
};
