#include "game/menu/hub/first_visit.h"

#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/input/input.h"
#include "engine/storage/settings.h"
#include "engine/ui/input_field.h"
#include "game/account/own.h"
#include "game/framework/console/console.h"
#include "game/framework/core/virtual_input.h"
#include "game/framework/platform/service_keys.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/parts/letter.h"
#include "game/menu/parts/name_rules.h"
#include "services/device/dialogs.h"

namespace {

constexpr int kSent = 0, kSameName = -1, kRefused = -2, kNoAccount = -3;
constexpr const char* kProposing = "Propose";
constexpr float kProposalSeconds = 2;  // delay after a refused proposal, since the service may be unavailable
constexpr const char* kUnlock = "unlockNickName";

}

// --- consent ---

void ProtectionRegulationPopupView::OnAgreeClick() {
  const bool agrees = !btnAgreeActive->ActiveSelf();
  btnAgreeActive->SetActive(agrees);
  btnContinueEnable->SetActive(agrees);
  btnContinueDisable->SetActive(!agrees);
}

void ProtectionRegulationPopupView::OnContinueClick() {
  Settings::SetInt("RookfallGDPRIsRead", 1);
  OnGDPREnd.Raise(newUser);
  Owner().SetActive(false);
}

void ProtectionRegulationPopupView::OnTermsClick() {
  Device::OpenAddress(Service::TermsAddress() + "tou_rookfall_gdpr.html");
}
void ProtectionRegulationPopupView::OnBtnMailClick() {
  WriteLetter(Service::GdprMailAddress(), "email_subject_gdpr");
}

// --- the player's name ---

void PlayerNamePopupView::WhenEnabled() {
  Own::Login().OnUserNameChecked.Hear(this, &PlayerNamePopupView::OnUserNameChecked);
  Own::Login().OnUserInfoLoaded.Hear(this, &PlayerNamePopupView::OnUserInfoLoaded);
  Console::RegisterCommand(
      kUnlock,
      [this](const auto&) {
        inputField->interactable = true;
        return "Unlock NickName : ok!";
      },
      "Unlock NickName");
  asksForName = false;
  inputField->interactable = Own::Name().empty();
  inputField->interactable ? Propose() : ShowOwnName();
}

// The first press of Return ends typing, the second one continues.
void PlayerNamePopupView::EachFrame() {
  if (Input::Pressed(Key::Return) && !InputField::TakesKeys()) OnSignInButtonClick();
  if (asksForName && !InputField::Current()) LetPlayerType();
}

// Lets players with a keyboard type a name without clicking on the field first. On other devices, this would
// open a keyboard that covers the buttons.
void PlayerNamePopupView::LetPlayerType() {
  using Controls = CrossPlatformInputManager;
  asksForName = false;
  const bool hasKeys = Controls::Active() == Controls::Source::Hardware && !Input::WithGamepad();
  if (hasKeys && inputField->interactable) inputField->SelectAll();
}

void PlayerNamePopupView::WhenDisabled() {
  StopTimer(kProposing);
  Console::UnRegisterCommand(kUnlock);
}

std::string PlayerNamePopupView::CreatePlayerName() const {
  constexpr std::string_view kGlyphs = "ABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789";
  constexpr std::size_t kLength = 15;
  std::string name = PlayerNamePrefix;
  while (name.size() < kLength) name += Random::Shared().Pick(kGlyphs);
  return name;
}

// Pressing the button first ends the edit, so the name that it replaces may still be checked.
void PlayerNamePopupView::OnResetNickNameClick() {
  const bool isProposing = IsChecking() && newNickName.starts_with(PlayerNamePrefix);
  if (inputField->interactable && !isProposing) Propose();
}

// The player may already be typing a name when the service refuses the proposed one.
void PlayerNamePopupView::Propose() {
  const std::string name = CreatePlayerName();
  if (!IsTyping()) {
    inputField->text = name;
    ShowHint(defaultHint);
    asksForName = !inputField->Focused();
  }
  Log::Write("Reset Nickname = " + name);
  Send(name);
}

bool PlayerNamePopupView::IsTyping() const {
  return inputField->Focused() && !inputField->AllSelected();
}

void PlayerNamePopupView::OnNickNameTextPressed() {
  inputField->text.clear();
  ShowHint(defaultHint);
}

void PlayerNamePopupView::OnNickNameTextChanging() {
  ShowHint(defaultHint);
}

// Also called when the page closes during an edit. Players who enter nothing keep their current name.
void PlayerNamePopupView::OnNickNameTextChanged() {
  if (!Owner().Active()) return;
  const std::string name = Trim(inputField->text);
  if (inputField->Cancelled() || name.empty()) return ShowOwnName();
  if (name == newNickName && IsChecking()) return;  // the player has left the field without typing
  Log::Write("Entered Nickname = " + inputField->text);
  Send(name);
}

void PlayerNamePopupView::Send(const std::string& name) {
  StopTimer(kProposing);
  newNickName = name;
  const int answer = IsAllowedName(name) ? Own::Login().UpdateDisplayName(name, false) : kRefused;
  awaitsAccount = answer == kNoAccount;
  if (answer == kSent) ++awaitedAnswers;
  if (answer == kSameName) ShowOwnName();
  if (answer == kRefused) Refuse(0);
}

// Sends the name again if the player wasn't signed in the first time.
void PlayerNamePopupView::OnUserInfoLoaded() {
  if (awaitsAccount) Send(newNickName);
}

bool PlayerNamePopupView::IsChecking() const {
  return awaitsAccount || awaitedAnswers > 0 || TimerRuns(kProposing);
}

// Only the last answer counts. If a proposed name was refused, proposes another one after a delay, since the
// service may be unavailable.
void PlayerNamePopupView::OnUserNameChecked(const PlayFabLogin::NameAnswer& answer) {
  awaitedAnswers = std::max(awaitedAnswers - 1, 0);
  if (awaitedAnswers > 0) return;
  if (!answer.available && newNickName.starts_with(PlayerNamePrefix))
    return StartTimer(kProposing, kProposalSeconds, 0, &PlayerNamePopupView::Propose);
  if (!answer.available) return Refuse(answer.error);
  if (!IsTyping()) ShowOwnName();
  if (signInPressed) OnSignInButtonClick();
}

void PlayerNamePopupView::ShowOwnName() {
  const std::string name = Own::Name();
  inputField->text = name.empty() ? newNickName : name;
  ShowHint(name.empty() ? defaultHint : approveHint);
}

void PlayerNamePopupView::Refuse(int error) {
  signInPressed = false;
  asksForName = !inputField->Focused();
  TellWhyRefused(*rejectHint, newNickName, error);
  ShowHint(rejectHint);
}

void PlayerNamePopupView::ShowHint(const Ref<SceneObject>& hint) {
  for (const auto& each : {defaultHint, approveHint, rejectHint}) each->SetActive(each == hint);
  signInButtonEnabledState->SetActive(hint != rejectHint);
  signInButtonDisabledState->SetActive(hint == rejectHint);
}

void PlayerNamePopupView::OnSignInButtonClick() {
  signInPressed = IsChecking();
  if (signInPressed || Own::Name().empty() || rejectHint->ActiveSelf()) return;
  if (auto* hub = Owner().Root().Get<MainSceneConnection>()) hub->ConnectPhoton();
  Close();
}

void PlayerNamePopupView::OnLicenseAgreementClick() {
  Device::OpenAddress(Service::TermsAddress() + "tou_rookfall.html");
}
