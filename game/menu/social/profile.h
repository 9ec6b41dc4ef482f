// The player's own profile page: their name and level, their statistics and their kill sign.
#pragma once

#include "game/menu/shell/menu_page.h"
#include "game/menu/tournament/game_on_manager.h"

class Image;
class KillsignItem;
class ScrollBar;
class TabsController;
class Text;
class TournamentBadge;

class PlayerProfileView : public MenuPageView {
 public:
  Event<> OnBtnCopyNicknameClickEvent, OnBtnChangeNicknameClickEvent;
  // Raised by the buttons that act on the selected kill sign.
  Event<> OnBtnChooseClickEvent, OnBtnGetInPackClickEvent, OnBtnPremiumUnlockClickEvent;

  // Only one of these is shown.
  Ref<SceneObject> btnFBConnect, btnReady, btnChoose, btnGetNow, btnPacks, btnLocked;
  Ref<Text> GetNowPrice, lockedLevel;

  Ref<Image> CurrentKillsign, fbImage;
  Ref<SceneObject> fbMask;
  Ref<Text> Nickname, SystemTag, Country;
  Ref<Text> CurTotalProgressText, NeededTotalProgressText, CurLevelText, NextLevelText;
  Ref<ScrollBar> progressBar;
  Ref<SceneObject> careerState, tournamentState;
  Ref<TournamentBadge> careerRank, tournamentRank;

  void OnBtnCopyNicknameClick() { OnBtnCopyNicknameClickEvent.Raise(); }
  void OnBtnChangeNicknameClick() { OnBtnChangeNicknameClickEvent.Raise(); }
  void OnBtnChooseClick() { OnBtnChooseClickEvent.Raise(); }
  void OnBtnGetInPackClick() { OnBtnGetInPackClickEvent.Raise(); }
  void OnBtnPremiumUnlockClick() { OnBtnPremiumUnlockClickEvent.Raise(); }
};

class PlayerProfileController : public MenuPageController<PlayerProfileView> {
 public:
  Ref<TabsController> tabsController;

  void UpdatePlayerInfo();
  // Shows the action for the selected kill sign, or none if `item` is null.
  void SwitchBottomButtons(const KillsignItem* item);

 protected:
  void _OnEnable() override;

 private:
  void HideBottomButtons();
  void ShowButtonFor(const KillsignItem& item);
  void UpdateEXP();
  void AskForRank();
  void ShowOwnPicture();  // replaces the kill sign, if the player has chosen that
  void OnTabToggleEnded(const Ref<SceneObject>& tab);
  void OnLeaderboardInfoUpdated(const GameOnManager::MaybeLeaderboard& info);
  void OnCopyNicknameBtn();
  void OnChangeNicknameBtn();

  std::string currentTabName;
};
