// What the back key and the buttons of the bar and its side panel do. Before a button opens its page, it
// closes all others.
#pragma once

#include "game/menu/shell/menu_hud.h"

// Belongs on the same object as MenuHUDController.
class BarButtons : public UIController<MenuHUDView> {
 protected:
  void _OnEnable() override;

 private:
  template <class Page>
  void OpenFromHome(std::string_view name = {});

  void OnBackKey();
  void OnBackBtn() { Owner().SetActive(false); }
  void OnPlayerInfoBtn();
  void OnStoreBtn();
  void OnShopBtn();
  void OnLeaderboardBtn();
  void OnMenuBtn();
  void OnBtnAddGold();
  void OnBtnAddCredits();
  void OnStoreCurrencyBtn();
  void OnBtnOptionsClick();

  // The side panel.
  void OnBtnDailyBonusClick();
  void OnBtnSettingsClick();
  void OnBtnReplayKitClick();
  void OnBtnTutorClick();

  bool IsInSquad() const;
  bool CheckMatchLobby(void (BarButtons::*again)());  // true if it asks the player first
  void OnStorePreload();

  bool hasPreloaded = false;  // the black market's goods have been requested
};
