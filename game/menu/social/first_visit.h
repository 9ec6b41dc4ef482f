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
  Ref<SceneObject> defaultHint, rejectHint;

  void OnSignInButtonClick();  // asks the service for the name; once it is taken, the hub connects
  void Close() { Owner().SetActive(false); }

 protected:
  void WhenEnabled() override;

 private:
  std::string CreatePlayerName() const;
  static bool IsBotName(const std::string& name);
  void OnUserNameChecked(bool available, bool changed);
  void ShowHint(const Ref<SceneObject>& hint);
  void Connect();
};
class PlayerNamePopupController : public UIController<PlayerNamePopupView> {};
