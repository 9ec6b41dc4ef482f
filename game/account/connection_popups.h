// Popups about the connection to the backend.
#pragma once

#include "game/framework/core/popup_manager.h"

class Text;

// Covers the screen during an operation. If that takes less than two frames, the player doesn't see it.
class PopupPending : public WaitingPopupView {
 public:
  Ref<SceneObject> silence;  // shown when the backend hasn't answered for several seconds

 protected:
  void WhenEnabled() override;
  void EachFrame() override;
};

// Says that the game must be updated. The player can't close it.
class PopupNewUpdateView : public WaitingPopupView {
 public:
  void Close() override {}
  void OnUpdateClick();  // opens the game's page in the app store, or quits if there is none
};

// Shown when the account is in use on another device. The only choice is to quit, because this game's data is
// now older than the other device's.
class PopupAlreadyLoggedInView : public WaitingPopupView {
 public:
  void Close() override {}
  void OnQuitClick();
};

class PopupLostConnectionView : public WaitingPopupView {
 public:
  Ref<Text> Title;
  Event<> OnBtnReconnectClickEvent;

  void Close() override {}
  void OnBtnReconnect() { OnBtnReconnectClickEvent.Raise(); }
};

// Each loading screen calls this when it appears and disappears. Hides PopupPending, which would otherwise
// cover it, and keeps the device awake.
void CoverScreen(bool covered);
