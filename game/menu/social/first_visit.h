// What a new player is asked before he is connected: his consent, and a name.
#pragma once

#include "game/menu/shell/shell_popups.h"

class InputField;

// Consent to the terms of data protection; asked once on each device.
class ProtectionRegulationPopupView : public PopupView {
 public:
  bool newUser = false;   // has no name yet
  Event<bool> OnGDPREnd;  // he goes on; with newUser

  void OnContinueClick();
  void Close() override { Owner().SetActive(false); }
};
class ProtectionRegulationPopupController : public UIController<ProtectionRegulationPopupView> {};

// Proposes a guest's name and takes another one. No player may be called like a bot, since hits and kills are
// counted by name.
class PlayerNamePopupView : public UIView {
 public:
  std::string PlayerNamePrefix = "Guest ";
  Ref<InputField> inputField;
  Ref<SceneObject> defaultHint, approveHint, rejectHint;

  void OnSignInButtonClick();  // connects, once the service has taken the name
  void Close() { Owner().SetActive(false); }
};
class PlayerNamePopupController : public UIController<PlayerNamePopupView> {};
