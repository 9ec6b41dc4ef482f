// The match as its player steers it: the deploy panel, coming to life, the lists of who plays, and the way
// home. On the match's root, beside manager and clock.
#pragma once

#include "game/match/photon_helper.h"
#include "services/backend/records/player_settings_data.h"

class GamePlayHUDController;
class LoadingMatch;
class MatchResultsController;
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
  using PlayerList = std::vector<PlayerPtr>;  // bots have a record of their own, as if they were players

  // Set when the scene is put together.
  Ref<GamePlayHUDController> GamePlayHUD;
  Ref<PauseController> PausePanel;
  Ref<ResultsController> ResultsPanel;
  Ref<SpectatorController> Spectator;
  Ref<SceneObject> PlayerControls;  // the root of the touch controls
  Ref<WidgetAnimator> fadeBlack;
  Ref<LoadingMatch> loadingMatch;  // none: the panel opens at once
  std::string LeftRoomReturnScene = "MainScene";
  float deployAfter = 20;    // seconds until he is deployed anyway
  bool RotateCamera = true;  // the overview turns while he isn't in play
  float RotSpeed = 5;        // degrees a second

  // The sorted lists, renewed with each physics step until the match has finished.
  PlayerList Playerlist;                   // everybody, unless there are teams
  PlayerList Playerlist1, Playerlist2;     // the local player's team and the other one
  int Team_1_Score = 0, Team_2_Score = 0;  // likewise
  std::shared_ptr<MatchResultsInfo> MatchResults;

  bool isPlaying = false;        // his avatar is in play
  bool showMenu = true;          // the panel is open
  bool IsFinish = false;         // the match is over
  bool AllowSpawnPlayer = true;  // he is deployed when the time has run out
  float RespawnIn = 0;           // seconds that the next panel makes him wait
  bool RequestLeft = false;      // on the way home

  Ref<kv_GameManager> GameManager() const { return GM; }
  Ref<kv_RoundTime> RoundTime() const { return roundTime; }
  Ref<SettingsController> Settings() const;  // may be none
  bool IsTutor() const;

  PlayerPtr FindListed(const std::string& nickname) const;  // in the sorted lists
  PlayerList GetPlayerListByTeam(Team team, bool withBots) const;
  int GetPlayerInDeltaCount() const;  // with bots, counted anew
  int GetPlayerInReconCount() const;
  static int GetRoomScore(Team team);
  // Below 0: a comes first.
  static int GetSortPlayerByScore(const PlayerPtr& a, const PlayerPtr& b);
  static int GetSortPlayerByKills(const PlayerPtr& a, const PlayerPtr& b);

  void ShowPause();
  void ShowPausePanel();
  void Stop();                                                                 // his avatar died
  void LeftOfRoom();                                                           // leaves the match
  void FadeOut(bool updateData, Ref<MatchResultsController> controller = {});  // home, at once
  void ApplyRecentPlayers(PlayerSettingsData& profile);  // keeps the last 25 that he met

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
  void TakeShownLoadout() const;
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

  // The way home.
  static bool IsTournament();
  void QuitMatch();
  Routine FadeOutC(bool updateData, Ref<MatchResultsController> controller);
  void RefreshData(Ref<MatchResultsController> controller);
  Routine MarkJustUnlocked(Ref<MatchResultsController> controller, int curLevel);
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
  std::vector<RecentPlayer> recentPlayers;        // met in this match
  RoutineHandle lonePlayer_;                      // ends a tournament match that all others have left
  float respawnInTimeout = 0, deployTimeout = 0;  // seconds; both run on to -1, so that 0 is seen
  bool canUseQuitButton = true;                   // not in the first second after a death
  bool isTrackEventStartBattle = false;           // told once in a match
};
