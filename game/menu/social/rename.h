// Changes the player's name. The first change is free. Afterwards, the menu is reloaded.
#pragma once

#include "game/account/playfab_login.h"
#include "game/framework/core/popup_manager.h"

class Button;
class InputField;
class Text;

class ChangePlayerNamePopupView : public HidingPopupView {
 public:
  int premiumChangePrice = 0;  // in Golds, starting with the second change
  Ref<InputField> inputField;
  Ref<SceneObject> defaultHint, approveHint, rejectHint;
  Ref<SceneObject> warning;  // says that only this change is free
  Ref<Button> changeButton, premiumChangeButton;
  Ref<Text> premiumChangePriceText;

  void OnNickNameTextPressed();
  void OnNickNameTextChanging() { ShowHint(defaultHint); }
  void OnNickNameTextChanged();  // checks whether the name is available
  void OnChangeButtonClick();
  void Close() override;  // if a request is running, closes when it is answered

 protected:
  void WhenEnabled() override;

 private:
  void SetChangingNickname(bool changing);
  void OnUserNameChecked(const PlayFabLogin::NameAnswer& answer);
  void OnChangeAllowed(int answer);
  void OnFailure();  // called when the backend doesn't answer
  void ChangeNickname();
  void SwitchChangeNicknameButtons(bool isPaid);
  void ShowHint(const Ref<SceneObject>& hint) const;

  std::string originalName;  // the field's text before the current edit
  std::string initialName;   // the player's name when the popup was opened
  bool changingNickname = false, closePressed = false;
};
