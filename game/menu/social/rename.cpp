/*
 * Lets the player type a name, checks it when the edit ends and changes it when a button is
 * pressed. `changingNickname` is true while either request runs and locks the field and both
 * buttons. The answers to both arrive in OnUserNameChecked, and failures in OnFailure; both unlock
 * the popup through SetChangingNickname(false), which also carries out a Close that had to wait.
 * Closing reloads the scene if the name differs from the one at opening.
 */
#include "game/menu/social/rename.h"

#include "engine/base/text.h"
#include "engine/scene/scenes.h"
#include "engine/ui/button.h"
#include "engine/ui/input_field.h"
#include "engine/ui/text.h"
#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/parts/name_rules.h"
#include "game/menu/paying/can_pay.h"
#include "services/rooms/client.h"

void ChangePlayerNamePopupView::WhenEnabled() {
  HidingPopupView::WhenEnabled();
  auto& backend = *PlayFabManager::Instance();
  backend.PlayFabLogin().OnUserNameChecked.Hear(this, &ChangePlayerNamePopupView::OnUserNameChecked);
  backend.PlayFabStore().OnVirtualCurrencyChangingFailed.Hear(this, &ChangePlayerNamePopupView::OnFailure);
  inputField->text = initialName = Own::Name();
  ShowHint(defaultHint);
  // Must be reset before the next call, which would otherwise close the popup while it opens.
  closePressed = false;
  SetChangingNickname(false);
  premiumChangePriceText->text = ToText(premiumChangePrice);
  const auto profile = backend.PlayerSettings();
  SwitchChangeNicknameButtons(profile && profile->Progress.NicknameChanged);
}

void ChangePlayerNamePopupView::SetChangingNickname(bool changing) {
  changingNickname = changing;
  // Neither button can be pressed while the field still holds the current name.
  const bool isNew = inputField->text != Own::Name();
  changeButton->interactable = premiumChangeButton->interactable = !changing && isNew;
  inputField->readOnly = changing;
  // The flag is cleared before closing, and `changingNickname` is already false, so Close doesn't
  // postpone itself again.
  if (!changing && std::exchange(closePressed, false)) Close();
}

void ChangePlayerNamePopupView::SwitchChangeNicknameButtons(bool isPaid) {
  changeButton->Owner().SetActive(!isPaid);
  warning->SetActive(!isPaid);
  premiumChangeButton->Owner().SetActive(isPaid);
}

void ChangePlayerNamePopupView::ShowHint(const Ref<SceneObject>& hint) const {
  for (const auto& each : {defaultHint, approveHint, rejectHint}) each->SetActive(each == hint);
}

// --- typing a name ---

void ChangePlayerNamePopupView::OnNickNameTextPressed() {
  // Empties the field for typing. The old text returns if the edit ends with nothing but spaces.
  originalName = std::exchange(inputField->text, {});
}

// Closing the popup also ends the edit, but must not check the name.
void ChangePlayerNamePopupView::OnNickNameTextChanged() {
  if (!Owner().Active() || inputField->Cancelled()) return;
  const std::string name = Trim(inputField->text);
  if (name.empty()) {
    inputField->text = originalName;
    return;
  }
  SetChangingNickname(true);
  Log::Write("Entered Nickname = " + inputField->text);
  // A name that breaks the rules is never sent. A negative result is also treated as a refusal at
  // once, so that the popup doesn't stay locked waiting for an answer.
  if (!IsAllowedName(name) || Own::Login().CheckDisplayName(name) < 0) OnUserNameChecked({});
}

void ChangePlayerNamePopupView::OnUserNameChecked(const PlayFabLogin::NameAnswer& answer) {
  // Needs the typed name, so it must run before the field is reset below.
  if (!answer.available) TellWhyRefused(*rejectHint, Trim(inputField->text), answer.error);
  ShowHint(answer.available ? approveHint : rejectHint);
  // Must precede the unlocking, which compares the field with the current name: after a refusal or
  // a finished change they match and the buttons stay disabled.
  if (answer.changed || !answer.available) inputField->text = Own::Name();
  SetChangingNickname(false);
  // Works only after the unlocking, since Close merely makes a note while a request is running. If
  // that note has already closed the popup, this call does nothing.
  if (answer.changed) Close();
}

// --- changing the name ---

void ChangePlayerNamePopupView::OnChangeButtonClick() {
  if (changingNickname) return;
  // Set before anything can fail, because OnFailure ignores calls while no request is running.
  SetChangingNickname(true);
  if (!PlayFabManager::Instance()->IsClientAuthenticated()) return OnFailure();
  Own::Login().CanChangeNickname(IfAlive(this, [this](int answer) { OnChangeAllowed(answer); }));
}

void ChangePlayerNamePopupView::OnChangeAllowed(int answer) {
  constexpr int kPaid = 1, kFree = 0, kTooFewGolds = -1;
  if (answer == kPaid) {
    Own::Store().GetUserVirtualCurrency();
    return ChangeNickname();
  }
  if (answer == kFree) {  // reload the profile, which now says that the next change costs Golds
    return Own::Store().GetSomeUserDataValues(IfAlive(this, [this] { ChangeNickname(); }),
                                              IfAlive(this, [this] { OnFailure(); }));
  }
  if (answer != kTooFewGolds) return OnFailure();
  SetChangingNickname(false);
  // Offers just the shortage: with a price of 100 and a balance of 30, that is 70.
  OfferMissing(premiumChangePrice - BalanceOf(CurrencyType::Gold), "OnChangeButtonClick()");
}

void ChangePlayerNamePopupView::OnFailure() {
  // The currency event may concern a purchase elsewhere, which must not show a hint here.
  if (!changingNickname) return;
  With<LocalizationTextUI>(*rejectHint).SetLocalizationKey("name_unchecked");
  ShowHint(rejectHint);
  SetChangingNickname(false);
}

void ChangePlayerNamePopupView::ChangeNickname() {
  const std::string name = Trim(inputField->text);
  Log::Write("New Nickname = " + name);
  // On 0 the popup stays locked until OnUserNameChecked gets the answer.
  if (Own::Login().UpdateDisplayName(name, false) != 0) SetChangingNickname(false);
}

void ChangePlayerNamePopupView::Close() {
  if (!Owner().Active()) return;
  if (changingNickname) {
    closePressed = true;
    return;
  }
  Owner().SetActive(false);
  if (Own::Name() == initialName) return;
  Rooms::SetNickname(" ");
  Scenes::Load(Scenes::Active().index);
}
