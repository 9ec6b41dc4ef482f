// General popups of the menu, which any code can show with ShowPopup.
#pragma once

#include "engine/base/ordered_map.h"
#include "game/framework/core/popup_manager.h"

class MainSceneConnection;
class ShopView;
class Text;

// A popup that is hidden when closed, not destroyed.
class HidingPopupView : public PopupView {
 public:
  void Show() { Owner().SetActive(true); }
  void Close() override { Owner().SetActive(false); }
};

// Shows the popup of this class, and returns null if the scene has none. `fill` is called before the popup
// becomes active.
template <std::derived_from<HidingPopupView> Popup>
Popup* ShowPopup(const std::function<void(Popup&)>& fill = {}) {
  auto* popup = PopupManager::Instance()->GetRegisteredPopup<Popup>();
  if (!popup) return nullptr;
  if (fill) fill(*popup);
  popup->Owner().SetActive(true);
  return popup;
}

// A popup that the back key doesn't close.
class WaitingPopupView : public HidingPopupView {
  void OnBackKey() override {}
};

// Covers the screen during an operation.
class PopupPending : public WaitingPopupView {
 public:
  Ref<SceneObject> silence;  // shown when the backend hasn't answered for several seconds

 protected:
  void EachFrame() override;
};

// Asks for confirmation before something that can't be undone.
class PopupConfirmView : public HidingPopupView {};

// Says that the game must be updated. The player can't close it.
class PopupNewUpdateView : public WaitingPopupView {
 public:
  void OnUpdateClick();  // opens the game's page in the app store, or quits if there is none
};

// Shown when the account is in use on another device. The only choice is to quit, because this game's data is
// now older than the other device's.
class PopupAlreadyLoggedInView : public WaitingPopupView {
 public:
  void OnQuitClick();
};

class PopupLostConnectionView : public WaitingPopupView {
 public:
  Ref<Text> Title;
  Event<> OnBtnReconnectClickEvent;

  void OnBtnReconnect() { OnBtnReconnectClickEvent.Raise(); }
};

class PopupLostConnectionController : public UIController<PopupLostConnectionView> {
 public:
  Ref<MainSceneConnection> mainSceneConnection;

 protected:
  void _OnEnable() override;

 private:
  void OnBtnReconnectClick();
};

// Offers to end the training, in which players don't meet other people. The first win also ends it, unless
// the player then chooses to continue.
class PopupTrainingCompletedView : public HidingPopupView {
 public:
  Ref<SceneObject> winState, loseState;  // for players who have won a match, and for the others

  void Close() override;         // also ends the training if the player has won
  void OnContinueButtonClick();  // continues the training; this popup returns after the next match
  void OnSkipButtonClick();      // ends the training in any case

 protected:
  void WhenEnabled() override;

 private:
  static bool HasWon();
  void EndTraining();
};

// Lists what is new in this version. Opens by itself once for each version.
class PopupWhatIsNew : public HidingPopupView {
 public:
  bool IsNeedShow() const;

 protected:
  void WhenEnabled() override;
};

// Shows where to get more kits, parts and blueprints. Leaving the shop leads back to the page that was open.
class PopupFindMoreConsumesView : public HidingPopupView {
 public:
  void OnBattlesButtonClick();
  void OnCratesButtonClick();
  void OnBlackMarketButtonClick();

 private:
  void ShowShop(void (ShopView::*openTab)());
};

// Registers the inactive popups below it, so that they can be found before they are first shown.
class PopupsRegistrator : public Component {
 protected:
  void WhenCreated() override;
};
