// Another name for the player: the first change is free. The menu then starts anew under this name.
#pragma once

#include "game/backend/account/playfab_login.h"
#include "game/menu/shell/shell_popups.h"

class Button;
class InputField;

class ChangePlayerNamePopupView : public HidingPopupView {
 public:
  int premiumChangePrice = 0;  // Golds, from the second change on
  Ref<InputField> inputField;
  Ref<SceneObject> defaultHint, approveHint, rejectHint;
  Ref<SceneObject> warning;  // that only this change is free
  Ref<Button> changeButton, premiumChangeButton;
  Ref<Text> premiumChangePriceText;

  void OnNickNameTextPressed();
  void OnNickNameTextChanging() { ShowHint(defaultHint); }
  void OnNickNameTextChanged();  // asks whether the name is free
  void OnChangeButtonClick();
  void Close() override;  // once the service has answered

 protected:
  void WhenEnabled() override;

 private:
  void SetChangingNickname(bool changing);
  void OnUserNameChecked(const PlayFabLogin::NameAnswer& answer);
  void OnChangeAllowed(int answer);
  void OnFailure();  // the service doesn't answer
  void ChangeNickname();
  void SwitchChangeNicknameButtons(bool isPaid);
  void ShowHint(const Ref<SceneObject>& hint) const;

  std::string originalName;  // what stood in the field
  std::string initialName;   // his, when the popup was opened
  bool changingNickname = false, closePressed = false;
};
