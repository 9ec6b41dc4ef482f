// The menu's first page: the player's character, the buttons that start a battle, and those that lead to the
// other pages.
#pragma once

#include "engine/base/event.h"
#include "engine/base/fields.h"
#include "game/framework/core/ui_controller.h"
#include "game/menu/tournament/game_on_manager.h"
#include "game/menu/tournament/tournament_rewards.h"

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
  Ref<SceneObject> morkinsModeLocked;  // replaces btnMorkinsMode until the player wins or ends the training
  // _characterMain is the character that all pages share. _characterOnLevel stands in the yard behind this
  // page.
  Ref<SceneObject> _characterMain, _characterOnLevel;
  Ref<BackgroundController> _backgroundCanvas;
  Ref<Text> regionText;
  Ref<SceneObject> anyRegion;  // replaces regionText until the player chooses a region
  Ref<SceneObject> notification, friendsNotification;  // dots that mark news

  // The tournament buttons: inactive if there is no tournament, otherwise with a badge for upcoming or live.
  Ref<SceneObject> GameModeActiveButton, GameModeInactiveButton, GameModeBadgeUpcoming, GameModeBadgeLive;
  Ref<SceneObject> careerButton;  // replaces both buttons during a tournament; leads back to the career
  Ref<Text> GameModeActiveUpcomingTime, TournamentName, joinedTournamentName;
  Ref<SceneObject> CareerGO, TournamentGO;  // shown only in the career or only in tournaments
  Ref<TournamentBadge> badge;               // the player's score and rank in the tournament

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
  // Marks the equipment if something in it is new, can be built or can be upgraded.
  void UpdateNotificationView(const PlayerSettingsData& settings);

  FIELDS(HomeView, btnMorkinsMode, morkinsModeLocked, regionText, anyRegion, notification,
         friendsNotification, GameModeActiveButton, GameModeInactiveButton, GameModeBadgeUpcoming,
         GameModeBadgeLive, GameModeActiveUpcomingTime, TournamentName, CareerGO, TournamentGO, careerButton,
         joinedTournamentName)
};

class HomeController : public UIController<HomeView> {
 public:
  Ref<CharacterSwipeForRotation> characterSwipeForRotation;
  Event<TournamentRewardData> OnUpdateTournamentRewardsItem;  // tells the prize's widget what to show

  void ShowPrize(std::size_t number);  // 0 is the tournament's best prize
  void ShowNextTournamentItem();
  void CancelGameModeActiveTimer();  // call this before the mode changes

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
  void UpdateRegionText();  // shows the player's preferred region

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

  Ref<MainSceneConnection> photonConnection;
  Ref<GameOnManager> gameOnManager;  // may be null
  std::optional<Vec3> characterOnLevelPos;
  bool leaderboardsAvailable = false, isTournamentOpen = false;
  std::vector<TournamentRewardData> prizes;
  std::size_t shownPrize = 0;
};
