// The popups that other rooms of the game show by their class.
#pragma once

#include "engine/ui/text.h"
#include "game/framework/core/popup_manager.h"

// Closing hides it.
class HidingPopupView : public PopupView {
 public:
  void Show() { Owner().SetActive(true); }
  void Close() override { Owner().SetActive(false); }
};

// Covers the screen while something is under way.
class PopupPending : public HidingPopupView {};

// A newer version of the game is out.
class PopupNewUpdateView : public HidingPopupView {};

// The account is in use on another device.
class PopupAlreadyLoggedInView : public HidingPopupView {};

class PopupLostConnectionView : public HidingPopupView {
 public:
  Ref<Text> Title;
  Event<> OnBtnReconnectClickEvent;
};

// Registers the hidden popups below it, so that they can be fetched before they were ever shown.
class PopupsRegistrator : public Component {
 protected:
  void WhenCreated() override;
};
