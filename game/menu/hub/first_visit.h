// Asks new players for their consent and their name before the game connects.
#pragma once

#include "game/account/playfab_login.h"
#include "game/framework/core/popup_manager.h"

class InputField;

// Asks for consent to the data protection terms, once on each device. The player can't continue without it.
class ProtectionRegulationPopupView : public PopupView {
 public:
  bool newUser = false;   // the player has no name yet
  Event<bool> OnGDPREnd;  // raised when the player continues; passes newUser
  Ref<SceneObject> btnAgreeActive, btnContinueEnable, btnContinueDisable;

  void OnAgreeClick();
  void OnContinueClick();
  void OnTermsClick();
  void OnBtnMailClick();
  void Close() override {}
};
class ProtectionRegulationPopupController : public UIController<ProtectionRegulationPopupView> {};

// Proposes a guest name, which is registered immediately, and lets the player enter another one.
class PlayerNamePopupView : public UIView {
 public:
  std::string PlayerNamePrefix = "Guest ";
  Ref<InputField> inputField;
  Ref<SceneObject> defaultHint, approveHint, rejectHint;
  Ref<SceneObject> signInButtonEnabledState, signInButtonDisabledState;

  void OnNickNameTextPressed();
  void OnNickNameTextChanging();
  void OnNickNameTextChanged();
  void OnResetNickNameClick();     // proposes another name
  void OnSignInButtonClick();      // connects, after waiting for any name check that is still running
  void OnLicenseAgreementClick();  // opens the terms of use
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
  bool IsTyping() const;
  void OnUserNameChecked(const PlayFabLogin::NameAnswer& answer);
  void ShowOwnName();
  void Refuse(int error);
  void ShowHint(const Ref<SceneObject>& hint);
  void LetPlayerType();

  std::string newNickName;     // the last name sent to the backend
  bool awaitsAccount = false;  // the name has to be sent again once the player is signed in
  int awaitedAnswers = 0;
  bool signInPressed = false;
  bool asksForName = false;  // select the field as soon as no other field is being edited
};
class PlayerNamePopupController : public UIController<PlayerNamePopupView> {};
