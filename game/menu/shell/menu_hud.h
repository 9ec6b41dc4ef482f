// The frame of the menu: the bar with the player's name and money, and the way back from every page.
#pragma once

#include "game/framework/core/ui_controller.h"

class HomeController;
class MatchLobbyController;
class ScrollBar;
class Text;

class MenuHUDView : public UIView {
 public:
  struct PlayerInfo {
    Ref<Text> playerName, playerXPLevel;
    Ref<ScrollBar> playerProgress;  // towards the next level
  };
  PlayerInfo _playerInfo;
  Ref<::HomeController> _homeController;
  Ref<::MatchLobbyController> _matchLobbyController;

  Ref<::HomeController> HomeController() const { return _homeController; }
  Ref<::MatchLobbyController> MatchLobbyController() const { return _matchLobbyController; }  // may be none
  void UpdatePlayerInfo();
};

class MenuHUDController : public UIController<MenuHUDView> {
 public:
  // Closes the open page; home: all of them. Leaves the room first when that is asked for.
  void HandleBack(bool home, bool leaveRoom);

 protected:
  void _OnEnable() override;

 private:
  void OnBackKey() { HandleBack(false, true); }
};
