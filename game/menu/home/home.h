// The menu's first page: the player's figure, the way into battle, and the ways to all other pages.
#pragma once

#include "engine/base/event.h"
#include "engine/base/fields.h"
#include "game/framework/core/ui_controller.h"
#include "game/tournament/game_on_manager.h"
#include "game/tournament/tournament_rewards.h"

class BackgroundController;
class Button;
class CharacterSwipeForRotation;
class MainSceneConnection;
class Text;
class TournamentBadge;
struct PlayerSettingsData;

class HomeView : public UIView {
 public:
  Event<> OnEquipmentBtnClickEvent, OnOwnGameBtnClickEvent, OnLeaguesBtnClickEvent, OnRegionBtnClickEvent;
  Event<> OnBtnDailyBonusClickEvent, OnBtnFriendsClickEvent, OnBtnWhatIsNewClickEvent,
      OnBtnMorkinsModeClickEvent;
  Event<> OnGameModeBtnClickEvent, OnGameModeInactiveBtnClickEvent, OnTournamentInfoBtnClickEvent;
  Event<> OnTournamentLeaderboardBtnClickEvent, OnTournamentRewardsBtnClickEvent;

  Ref<Button> btnMorkinsMode;
  Ref<SceneObject> morkinsModeLocked;  // in its place until he has won or ended his training
  Ref<SceneObject> _characterMain,
      _characterOnLevel;  // the figure that the pages share, and the one in the yard
  Ref<BackgroundController> _backgroundCanvas;
  Ref<Text> regionText;
  Ref<SceneObject> anyRegion;                          // in its place until he has chosen one
  Ref<SceneObject> notification, friendsNotification;  // dots for news

  // The tournament: none, one that is to come, or one that runs.
  Ref<SceneObject> GameModeActiveButton, GameModeInactiveButton, GameModeBadgeUpcoming, GameModeBadgeLive;
  Ref<SceneObject> careerButton;  // in their place, for who is in a tournament
  Ref<Text> GameModeActiveUpcomingTime, TournamentName, joinedTournamentName;
  Ref<SceneObject> CareerGO, TournamentGO;  // what only one of the two modes shows
  Ref<TournamentBadge> badge;               // the player's score and place in it

  void OnEquipmentBtnClick() { OnEquipmentBtnClickEvent.Raise(); }
  void OnOwnGameBtnClick() { OnOwnGameBtnClickEvent.Raise(); }
  void OnLeaguesBtnClick() { OnLeaguesBtnClickEvent.Raise(); }
  void OnRegionBtnClick() { OnRegionBtnClickEvent.Raise(); }
  void OnBtnDailyBonusClick() { OnBtnDailyBonusClickEvent.Raise(); }
  void OnBtnFriendsClick() { OnBtnFriendsClickEvent.Raise(); }
  void OnBtnWhatIsNewClick() { OnBtnWhatIsNewClickEvent.Raise(); }
  void OnBtnMorkinsModeClick() { OnBtnMorkinsModeClickEvent.Raise(); }
  void OnGameModeBtnClick() { OnGameModeBtnClickEvent.Raise(); }
  void OnGameModeInactiveBtnClick() { OnGameModeInactiveBtnClickEvent.Raise(); }
  void OnTournamentInfoBtnClick() { OnTournamentInfoBtnClickEvent.Raise(); }
  void OnTournamentLeaderboardBtnClick() { OnTournamentLeaderboardBtnClickEvent.Raise(); }
  void OnTournamentRewardsBtnClick() { OnTournamentRewardsBtnClickEvent.Raise(); }

  void UnlockMorkinsMode(bool unlocked);
  void UpdateNotificationView(
      const PlayerSettingsData& settings);  // whether something can be built or raised

  FIELDS(HomeView, btnMorkinsMode, morkinsModeLocked, regionText, anyRegion, notification,
         friendsNotification, GameModeActiveButton, GameModeInactiveButton, GameModeBadgeUpcoming,
         GameModeBadgeLive, GameModeActiveUpcomingTime, TournamentName, CareerGO, TournamentGO, careerButton,
         joinedTournamentName)
};

class HomeController : public UIController<HomeView> {
 public:
  Ref<CharacterSwipeForRotation> characterSwipeForRotation;
  Event<TournamentRewardData> OnUpdateTournamentRewardsItem;  // the prize to show

  void UpdateRegionText();             // the region that the player prefers
  void ShowPrize(std::size_t number);  // of the tournament's, the best one first
  void ShowNextTournamentItem();
  void CancelGameModeActiveTimer();  // before the mode changes

 protected:
  void OnCreate() override;
  void _OnEnable() override;
  void _OnDisable() override;

 private:
  template <class Page>
  void Open(std::string_view name = {}) const;
  void UpdateView(const std::shared_ptr<PlayerSettingsData>& settings);
  void OnFriendsNotificationCountChanged(int count);
  void PlaceFigures();

  void OnEquipmentBtn();
  void OnOwnGameBtn();
  void OnLeaguesBtn();
  void OnBtnFriendsClick();
  void OnRegionBtn();
  void OnBtnDailyBonusClick();
  void OnBtnWhatIsNewClick();
  void OnBtnMorkinsModeClick();

  // The tournament (home_tournament.cpp).
  void HearTournament();
  void OnTournamentInfoUpdated(const GameOnManager::MaybeTournament& info);
  void OnLeaderboardInfoUpdated(const GameOnManager::MaybeLeaderboard& info);
  void GameModeActiveTimer();
  void ShowWay();
  void ShowLive(bool live);
  void OfferGameMode();
  void AskForGameMode();
  void OnGameModeBtnClick();
  void OnTournamentInfoBtnClick();
  void OnTournamentLeaderboardBtnClick();
  void OnTournamentRewardsBtnClick();

  inline static bool showPopupGameMode = true;  // may still be offered in this run
  Ref<MainSceneConnection> photonConnection;
  Ref<GameOnManager> gameOnManager;  // may be none
  std::optional<Vec3> characterOnLevelPos;
  bool leaderboardsAvailable = false, isTournamentOpen = false;
  std::vector<TournamentRewardData> prizes;
  std::size_t shownPrize = 0;
};
