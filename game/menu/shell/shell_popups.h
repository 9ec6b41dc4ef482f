// The popups that other rooms of the game show by their class.
#pragma once

#include "engine/base/ordered_map.h"
#include "game/framework/core/popup_manager.h"

class MainSceneConnection;
class ShopView;
class Text;

// Closing hides it.
class HidingPopupView : public PopupView {
 public:
  void Show() { Owner().SetActive(true); }
  void Close() override { Owner().SetActive(false); }
};

// Shows the popup of this class; none: the scene has no such popup. `fill` gets it while it still sleeps.
template <std::derived_from<HidingPopupView> Popup>
Popup* ShowPopup(const std::function<void(Popup&)>& fill = {}) {
  auto* popup = PopupManager::Instance()->GetRegisteredPopup<Popup>();
  if (!popup) return nullptr;
  if (fill) fill(*popup);
  popup->Owner().SetActive(true);
  return popup;
}

// Waits for something: the way back doesn't lead past it.
class WaitingPopupView : public HidingPopupView {
  void OnBackKey() override {}
};

// Covers the screen while something is under way.
class PopupPending : public WaitingPopupView {
 public:
  Ref<SceneObject> silence;  // shown while the backend owes an answer for long

 protected:
  void EachFrame() override;
};

// Asks before something that can't be undone.
class PopupConfirmView : public HidingPopupView {};

// A newer version of the game is out: nobody gets past it.
class PopupNewUpdateView : public WaitingPopupView {
 public:
  void OnUpdateClick();  // to the store's page of the game; without one the game ends
};

// The account is in use on another device. This game's data are older than that one's, so it ends here.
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

// Ends the training. Until then, or until his first win, a player meets nobody.
class PopupTrainingCompletedView : public HidingPopupView {
 public:
  Ref<SceneObject> winState, loseState;  // for those who have won a match, and for the others

  void Close() override;         // ends the training of who has won
  void OnContinueButtonClick();  // goes on training: he is asked again after his next match
  void OnSkipButtonClick();      // ends it in any case

 protected:
  void WhenEnabled() override;

 private:
  static bool HasWon();
  void EndTraining();
};

// What this version has brought; comes by itself once for each.
class PopupWhatIsNew : public HidingPopupView {
 public:
  bool IsNeedShow() const;

 protected:
  void WhenEnabled() override;
};

// Where to get more kits, parts and blueprints. The shop leads back to the open page.
class PopupFindMoreConsumesView : public HidingPopupView {
 public:
  void OnBattlesButtonClick();
  void OnCratesButtonClick();
  void OnBlackMarketButtonClick();

 private:
  void ShowShop(void (ShopView::*openTab)());
};

// Registers the hidden popups below it, so that they can be fetched before they were ever shown.
class PopupsRegistrator : public Component {
 protected:
  void WhenCreated() override;
};
