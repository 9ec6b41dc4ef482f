// The frame around the menu's pages: the bar with the player's name, money and buttons, and back navigation.
#pragma once

#include "engine/base/event.h"
#include "game/framework/core/ui_controller.h"

class Customization;
class Image;
class LocalizationTextUI;
class ScrollBar;
class SidebarMenuController;
class Text;
class Texture;
struct PlayerSettingsData;

// A counter on the store's first page, such as the number of parts.
struct DataItemInfo {
  Ref<::Text> Text;
  Ref<SceneObject> Available, Unavailable;
};

class MenuHUDView : public UIView {
 public:
  struct PlayerInfo {
    Ref<Text> playerName;
    Ref<Image> killsignImage, fbImage;  // fbImage: their profile picture, which replaces the kill sign
    Ref<SceneObject> fbMask;
    Ref<Text> playerXPLevel;
    Ref<ScrollBar> playerProgress;                // towards the next level
    Ref<Text> tournamentPlayerName;               // may be null
    Ref<SceneObject> tournamentInfo, careerInfo;  // may be null
  };

  Event<> OnBtnBackClickEvent, OnBtnLeaderboardClickEvent, OnBtnPlayerInfoClickEvent, OnBtnStoreClickEvent;
  Event<> OnBtnShopClickEvent, OnBtnMenuClickEvent, OnBtnAddGoldClickEvent, OnBtnAddCreditsClickEvent;
  Event<> OnBtnStoreCurrencyClickEvent, OnBtnRecordClickEvent, OnBtnOptionsClickEvent;

  PlayerInfo _playerInfo;
  Ref<SceneObject> ContainerDefault, ContainerCustom, ContainerCustomCurrency01, ContainerCustomCurrency02;
  Ref<SceneObject> ContainerCustomPlusButton, ContainerCustomScoreButton, ContainerCustomSubCatSlash;
  Ref<LocalizationTextUI> ContainerCustomSubCatName, ContainerCustomCurCatName;
  Ref<SceneObject> LeaderboardsButton;
  Ref<SceneObject> notices;  // messages below the bar that disappear by themselves

  Ref<SidebarMenuController> _sidebarMenuController;

  Ref<Customization> customization, customizationOnLevel;  // the characters on the pages and in the yard

  void OnBtnBackClick() { OnBtnBackClickEvent.Raise(); }
  void OnBtnLeaderboardClick() { OnBtnLeaderboardClickEvent.Raise(); }
  void OnBtnPlayerInfoClick() { OnBtnPlayerInfoClickEvent.Raise(); }
  void OnBtnStoreClick() { OnBtnStoreClickEvent.Raise(); }
  void OnBtnShopClick() { OnBtnShopClickEvent.Raise(); }
  void OnBtnMenuClick() { OnBtnMenuClickEvent.Raise(); }
  void OnBtnAddGoldClick() { OnBtnAddGoldClickEvent.Raise(); }
  void OnBtnAddCreditsClick() { OnBtnAddCreditsClickEvent.Raise(); }
  void OnBtnStoreCurrencyClick() { OnBtnStoreCurrencyClickEvent.Raise(); }
  void OnBtnRecordClick() { OnBtnRecordClickEvent.Raise(); }
  void OnBtnOptionsClick() { OnBtnOptionsClickEvent.Raise(); }

  void UpdatePlayerInfo();  // updates everything in the bar except the money, which updates itself

  // Shows the common bar or, if `custom`, a page's title and the name of its section after a slash. Both are
  // text keys.
  void SwitchContainer(bool custom, const std::string& catName = {}, const std::string& subCatName = {},
                       bool customWithCurrencies = false, bool showStoreButton = false,
                       bool showLeaderboardsButton = false);

 protected:
  void WhenEnabled() override;

 private:
  void UpdatePlayerName();
  void UpdateLevel(const PlayerSettingsData& profile);
  void CheckFBProfilePicture();
  void OnFBProfilePictureLoaded(const std::string& url, const std::shared_ptr<Texture>& pic);
  void ShowAvatar(const std::shared_ptr<Texture>& pic);
};

class MenuHUDController : public UIController<MenuHUDView> {
 public:
  // Closes the side panel or, if it isn't open, the current page. With `home`, closes the panel and all
  // pages. With `leaveRoom`, leaves the room first.
  void HandleBack(bool home, bool leaveRoom);
  void OnHomeBtn() { HandleBack(true, true); }

 private:
  void LeaveRoom();
};
