// The player's own page: who he is, what he has done, and his kill sign.
#pragma once

#include "game/menu/shell/menu_page.h"
#include "game/tournament/game_on_manager.h"

class Image;
class KillsignItem;
class ScrollBar;
class TabsController;
class Text;
class TournamentBadge;

class PlayerProfileView : public MenuPageView {
 public:
  Event<> OnBtnCopyNicknameClickEvent, OnBtnChangeNicknameClickEvent;
  Event<> OnBtnChooseClickEvent, OnBtnGetInPackClickEvent,
      OnBtnPremiumUnlockClickEvent;  // for the kill signs

  // One of these is due.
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
  void SwitchBottomButtons(const KillsignItem* item);  // for the sign that is looked at, or none

 protected:
  void _OnEnable() override;

 private:
  void HideBottomButtons();
  void ShowButtonFor(const KillsignItem& item);
  void UpdateEXP();
  void AskForRank();
  void ShowOwnPicture();  // in place of the kill sign, while he wants that
  void OnTabToggleEnded(const Ref<SceneObject>& tab);
  void OnLeaderboardInfoUpdated(const GameOnManager::MaybeLeaderboard& info);
  void OnCopyNicknameBtn();
  void OnChangeNicknameBtn();

  std::string currentTabName;
};

// Where a player lives, as his own page and others tell it.
std::string CountryText(const std::string& countryCode, const std::string& city);
// His place among all players. Places count from 1; 0: none yet.
void ShowRank(TournamentBadge& badge, std::int64_t rank, std::int64_t rating, std::int64_t rating25);
