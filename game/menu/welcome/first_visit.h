// What a new player is asked before he is connected: his consent, and a name.
#pragma once

#include "game/backend/account/playfab_login.h"
#include "game/menu/shell/shell_popups.h"

class InputField;

// Consent to the terms of data protection; asked once on each device. Nothing but his consent leads past it.
class ProtectionRegulationPopupView : public PopupView {
 public:
  bool newUser = false;   // has no name yet
  Event<bool> OnGDPREnd;  // he goes on; with newUser
  Ref<SceneObject> btnAgreeActive, btnContinueEnable, btnContinueDisable;

  void OnAgreeClick();
  void OnContinueClick();
  void OnTermsClick();
  void OnBtnMailClick();
  void Close() override {}
};
class ProtectionRegulationPopupController : public UIController<ProtectionRegulationPopupView> {};

// Proposes a guest's name, which is his at once, and takes another one.
class PlayerNamePopupView : public UIView {
 public:
  std::string PlayerNamePrefix = "Guest ";
  Ref<InputField> inputField;
  Ref<SceneObject> defaultHint, approveHint, rejectHint;
  Ref<SceneObject> signInButtonEnabledState, signInButtonDisabledState;

  void OnNickNameTextPressed();
  void OnNickNameTextChanged();
  void OnResetNickNameClick();     // another proposal
  void OnSignInButtonClick();      // the hub connects; while a name is being checked, it does so afterwards
  void OnLicenseAgreementClick();  // the terms of use
  void Close() { Owner().SetActive(false); }

 protected:
  void WhenEnabled() override;
  void EachFrame() override;
  void WhenDisabled() override;

 private:
  std::string CreatePlayerName() const;
  void Propose();
  void Send(const std::string& name);
  void OnUserInfoLoaded();
  bool IsChecking() const;
  void OnUserNameChecked(const PlayFabLogin::NameAnswer& answer);
  void ShowOwnName();
  void Refuse(int error);
  void ShowHint(const Ref<SceneObject>& hint);

  std::string newNickName;     // the one that was sent last
  bool awaitsAccount = false;  // it couldn't be sent yet
  int awaitedAnswers = 0;
  bool signInPressed = false;
};
class PlayerNamePopupController : public UIController<PlayerNamePopupView> {};
