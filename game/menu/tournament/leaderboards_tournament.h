// The leaderboard of the current tournament, with the player's own place below it.
#pragma once

#include "game/menu/parts/rows.h"
#include "game/menu/shell/menu_page.h"
#include "game/menu/tournament/game_on_manager.h"
#include "game/menu/tournament/tournament_rewards.h"

class ScrollView;
class TournamentBadge;

// Serves both the listed rows and the separate own row, so a player among the listed places
// appears twice.
class LeaderboardTournamentItem : public Component {
 public:
  Ref<TournamentBadge> badge;  // the player's place and score
  Ref<Image> killsign;
  Ref<Text> nickname;
  Ref<SceneObject> bgMe;  // marks the player's own row

  // `score100` is the score that counts as 100 %, or 0 if the leaderboard is shorter than the
  // number of rows requested.
  void SetData(const GameOn::LeaderboardItem& entry, int score100);
};

class PrizePreview : public Component {
 public:
  Ref<Image> image;
  Ref<Text> ranks;
};

// Holds the widgets and turns button clicks into events. The controller listens to them, so the
// view needs no knowledge of battles or popups.
class LeaderboardsTournamentView : public MenuPageView {
 public:
  Ref<ScrollView> scrollRect;
  Ref<LeaderboardTournamentItem> leaderboardItemMe;
  Rows<LeaderboardTournamentItem> LeaderboardItems;
  Rows<PrizePreview> prizes;
  Event<> OnBattleNowBtnClickEvent, OnTournamentRewardsBtnClickEvent;

  void OnBattleNowBtnClick() { OnBattleNowBtnClickEvent.Raise(); }
  void OnTournamentRewardsBtnClick() { OnTournamentRewardsBtnClickEvent.Raise(); }
};

class LeaderboardsTournamentController : public MenuPageController<LeaderboardsTournamentView> {
 public:
  // Accepts null: the own row is then still redrawn, from a default entry and a full-scale score
  // of 0.
  void OnLeaderboardInfoUpdated(const GameOnManager::MaybeLeaderboard& info);

 protected:
  void OnCreate() override;
  void _OnEnable() override;

 private:
  void OnBattleNowClick();
  void OnTournamentRewardsBtnClick();
  void OnTournamentInfoUpdated(const GameOnManager::MaybeTournament& tournament);

  Ref<GameOnManager> gameOnManager;
  Ref<MainSceneConnection> photonConnection;
};
