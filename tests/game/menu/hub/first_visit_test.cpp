// What players see in the menu before their first match with others.
#include "game/menu/hub/first_visit.h"

#include "engine/storage/settings.h"
#include "engine/ui/input_field.h"
#include "game/framework/core/virtual_input.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/parts/name_rules.h"
#include "game/menu/shell/shell_popups.h"
#include "tests/game/account/account_test.h"
#include "tests/support/hands.h"

namespace {

// Drives the name popup as a player would, through its text field, the Return key and its buttons.
class FirstVisitTest : public AccountTest {
 protected:
  FirstVisitTest() {
    auto& hidden = CreateHidden("Popup");
    name = &hidden.Add<PlayerNamePopupView>();
    name->inputField = &Child<InputField>(hidden, "field");
    // Each part gets an object of its own, so a test can tell which hint and which state of the
    // button is active.
    for (auto* part : {&name->defaultHint, &name->approveHint, &name->rejectHint,
                       &name->signInButtonEnabledState, &name->signInButtonDisabledState})
      *part = &hidden.AddChild("part");
    // With these handlers, a change of the field's focus or text reaches the popup as it does in
    // the game.
    name->inputField->OnPressed.Add(name.Get(), &PlayerNamePopupView::OnNickNameTextPressed);
    name->inputField->OnTyped.Add(name.Get(), &PlayerNamePopupView::OnNickNameTextChanging);
    name->inputField->OnEditEnded.Add(name.Get(), &PlayerNamePopupView::OnNickNameTextChanged);
  }
  // The player is signed in first, because the popup proposes a name as soon as it is activated
  // and sends it to the service without a press.
  void Open() {
    Start();
    name->Owner().SetActive(true);
  }
  // Taking the focus away ends the edit, and that is what has the name checked. Nothing is
  // answered yet when this returns; callers use Play for that.
  void Enter(const std::string& text) {
    name->OnNickNameTextPressed();
    name->inputField->SetFocused(true);
    name->inputField->text = text;
    name->inputField->SetFocused(false);
  }
  // The first Return only ends the edit and has the name checked, so the popup stays open. By the
  // second one the name is accepted, so the popup closes at once, without another wait.
  void ExpectTwoReturnsToContinueAs(const std::string& player) {
    Press(Key::Return);
    Play(0.1f);
    EXPECT_TRUE(name->Owner().ActiveSelf());
    Press(Key::Return);
    EXPECT_FALSE(name->Owner().ActiveSelf());
    EXPECT_EQ(OwnName(), player);
  }
  const std::string& OwnName() const { return login.LoggedInUserInfo->displayName; }

  Ref<PlayerNamePopupView> name;
};

TEST_F(FirstVisitTest, NewPlayersCanContinueWithOneButton) {
  Open();
  const std::string proposed = name->inputField->text;
  EXPECT_EQ(proposed.size(), 15u);
  EXPECT_TRUE(proposed.starts_with("Guest "));
  EXPECT_FALSE(name->inputField->Focused()) << "on a touch screen, a keyboard would cover the button";
  name->OnSignInButtonClick();
  EXPECT_TRUE(name->Owner().ActiveSelf()) << "the page must stay open until the service has answered";
  Play(0.1f);
  EXPECT_FALSE(name->Owner().ActiveSelf());
  EXPECT_EQ(OwnName(), proposed);
}

TEST_F(FirstVisitTest, TheFirstReturnEndsTypingTheSecondContinues) {
  Open();
  // Lets the answer about the proposed name arrive before the player starts to type.
  Play(0.1f);
  name->inputField->SetFocused(true);
  name->inputField->text = "Ann";
  ExpectTwoReturnsToContinueAs("Ann");
}

TEST_F(FirstVisitTest, WithAKeyboardTheNameCanBeTypedWithoutAClick) {
  // With hardware input, the field accepts text as soon as the popup opens; the test never focuses
  // it itself.
  CrossPlatformInputManager::SwitchTo(CrossPlatformInputManager::Source::Hardware);
  Game bob = NewGame("bob's");
  bob.SignIn("bob");
  bob.Ask("SetDisplayName", {{"name", "Bob"}});
  Open();
  Play(0.1f);
  Input::FeedText("Bob");  // replaces the proposed name
  PlayFrame();
  EXPECT_EQ(name->inputField->text, "Bob");
  login.OnUserNameChecked.Raise({.error = BackendError::kNoAnswer});  // about the proposed name
  // Longer than the delay after which an unanswered proposal is replaced, so a replacement would
  // have shown by now.
  Play(2.5f);
  EXPECT_EQ(name->inputField->text, "Bob") << "another proposal must not replace what the player types";
  // Ends the edit, so "Bob" is checked and refused because the other player has it.
  Press(Key::Return);
  Play(0.1f);
  EXPECT_TRUE(name->rejectHint->ActiveSelf());

  // After a refusal, typing replaces the whole text again without a click, and the hint disappears
  // with the first change.
  Input::FeedText("Ann");
  PlayFrame();
  EXPECT_EQ(name->inputField->text, "Ann");
  EXPECT_FALSE(name->rejectHint->ActiveSelf());
  ExpectTwoReturnsToContinueAs("Ann");
}

TEST_F(FirstVisitTest, TwoReturnsContinueAfterAnotherProposal) {
  CrossPlatformInputManager::SwitchTo(CrossPlatformInputManager::Source::Hardware);
  Open();
  Play(0.1f);
  const std::string first = name->inputField->text;
  login.OnUserNameChecked.Raise({.error = BackendError::kNoAnswer});
  Play(2.5f);
  // Makes sure that a second proposal has really arrived; otherwise the rest would test nothing
  // new.
  ASSERT_NE(name->inputField->text, first);
  Input::FeedText("Ann");
  PlayFrame();
  ExpectTwoReturnsToContinueAs("Ann");
}

TEST_F(FirstVisitTest, AProposalReplacesANameThatIsStillBeingChecked) {
  Open();
  Play(0.1f);
  Enter("Ann");  // a press on the button ends the edit
  // No time has passed since the edit ended, so "Ann" is still unanswered when the new proposal is
  // made.
  name->OnResetNickNameClick();
  const std::string proposed = name->inputField->text;
  EXPECT_TRUE(proposed.starts_with("Guest "));
  // The answer about "Ann" may arrive now, but it must change neither the field nor the stored
  // name.
  Play(0.1f);
  EXPECT_EQ(name->inputField->text, proposed);
  EXPECT_EQ(OwnName(), proposed);
}

TEST_F(FirstVisitTest, TypedNamesAreCheckedAndInvalidOnesRefused) {
  Game bob = NewGame("bob's");
  bob.SignIn("bob");
  bob.Ask("SetDisplayName", {{"name", "Bob"}});
  Open();
  Play(0.1f);
  const std::string proposed = OwnName();
  ASSERT_FALSE(Store().BotSettings().Bots.empty());
  // Each name is paired with the key of the text that explains the refusal. "bob" is taken
  // although the other player wrote "Bob", so case doesn't matter. "Al" is too short, and 21
  // characters are too many.
  for (const auto& [refused, why] : std::vector<std::pair<std::string, std::string>>{
           {Store().BotSettings().Bots.front().Name, "name_refused"},
           {"bob", "name_taken"},
           {"Al", "name_length"},
           {"A name of 21 letters.", "name_length"},
           {"xBullShitx", "name_refused"}}) {
    Enter(refused);
    // Pressing the button must not get a refused name through.
    name->OnSignInButtonClick();
    Play(0.1f);
    EXPECT_TRUE(name->rejectHint->ActiveSelf()) << refused;
    EXPECT_EQ(name->rejectHint->Get<LocalizationTextUI>()->LocalizationKey(), why);
    EXPECT_FALSE(name->signInButtonEnabledState->ActiveSelf());
    EXPECT_TRUE(name->Owner().ActiveSelf());
    EXPECT_EQ(name->inputField->text, refused);
    // The name accepted earlier remains the player's own while others are refused.
    EXPECT_EQ(OwnName(), proposed);
  }
  Enter("");  // without text, the proposed name stays
  EXPECT_EQ(name->inputField->text, proposed);
  Enter("  Ann ");
  Play(0.1f);
  EXPECT_TRUE(name->approveHint->ActiveSelf());
  EXPECT_EQ(name->inputField->text, "Ann");
  name->OnSignInButtonClick();
  // The name was accepted during the wait above, so the popup closes without asking the service
  // again.
  EXPECT_FALSE(name->Owner().ActiveSelf());
  EXPECT_EQ(OwnName(), "Ann");
}

TEST_F(FirstVisitTest, AnUnansweredProposalIsReplacedAfterADelay) {
  Open();
  Play(0.1f);
  const std::string first = OwnName();
  login.OnUserNameChecked.Raise({.error = BackendError::kNoAnswer});
  // The press is remembered: the popup closes by itself once a replacement has been accepted.
  name->OnSignInButtonClick();
  // The replacement comes between 1.8 and 2.3 seconds after the failure, so at first nothing may
  // have changed.
  Play(1.8f);
  EXPECT_EQ(OwnName(), first);
  EXPECT_TRUE(name->Owner().ActiveSelf());
  Play(0.5f);
  EXPECT_NE(OwnName(), first);
  EXPECT_FALSE(name->Owner().ActiveSelf());
}

// "Reconnect" signs the player in again while this page is open.
TEST_F(FirstVisitTest, ANameIsSentOnceThePlayerIsSignedInAgain) {
  Open();
  Play(0.1f);
  login.ReloginNeeded = true;
  // The sign-in has only started, so the name chosen next has to wait for it. Waiting is no
  // refusal, so the hint stays hidden and the popup open.
  manager.LogIn();
  name->OnResetNickNameClick();
  const std::string proposed = name->inputField->text;
  name->OnSignInButtonClick();
  EXPECT_FALSE(name->rejectHint->ActiveSelf());
  EXPECT_TRUE(name->Owner().ActiveSelf());
  Play(0.5f);
  EXPECT_EQ(OwnName(), proposed);
  EXPECT_FALSE(name->Owner().ActiveSelf());
}

TEST_F(FirstVisitTest, OrdinaryNamesContainNoForbiddenWords) {
  Start();
  // Several of these names contain a forbidden word or part of one, so a plain search for such
  // words would refuse them. Here, name is the text and hides the popup of the fixture.
  for (const char* name :
       {"Esteban", "Эстебан", "Cazzola", "Slutsky", "Scunthorpe", "Cockburn", "Hancock",  "Grabitch",
        "Fukuda",  "Nigel",   "Niger",   "Dickens", "Bassett",    "Penn",     "Mudassar", "Муда",
        "Хуан",    "Puttnam", "Begoña",  "Logroño", "Schlemper",  "Wichmann", "Connor",   "Saloppe"})
    EXPECT_TRUE(IsAllowedName(name)) << name;
  // Mixed case, other alphabets, accents and characters around the word must not hide it.
  for (const char* name : {"xFUCKx", "ПиЗдЕц", "SCHEISSE", "Scheiße99", "Coño"})
    EXPECT_FALSE(IsAllowedName(name)) << name;
}

TEST_F(FirstVisitTest, TheTrainingEndsWhenThePlayerChooses) {
  Start();
  auto& popup = CreateHidden("Training").Add<PopupTrainingCompletedView>();
  popup.winState = &popup.Owner().AddChild("won");
  popup.loseState = &popup.Owner().AddChild("lost");

  using Popup = PopupTrainingCompletedView;
  struct Case {
    int wins;
    void (Popup::*answer)();
    bool ends;
  };
  // Skipping ends the training in both situations, continuing in neither, and closing only after a
  // win.
  for (const auto& [wins, answer, ends] : {
           Case{0, &Popup::Close, false},
           Case{0, &Popup::OnContinueButtonClick, false},
           Case{0, &Popup::OnSkipButtonClick, true},
           Case{1, &Popup::Close, true},
           Case{1, &Popup::OnContinueButtonClick, false},
           Case{1, &Popup::OnSkipButtonClick, true},
       }) {
    manager.SetStatistics("NumOfWins", wins);
    // Both flags are cleared, so what is found below comes from this case alone.
    Profile()->Progress.TrainingCompleted = Profile()->updateNeeded = false;
    popup.Owner().SetActive(true);
    EXPECT_EQ(popup.winState->ActiveSelf(), wins > 0);
    EXPECT_EQ(popup.loseState->ActiveSelf(), wins == 0);
    (popup.*answer)();
    (popup.*answer)();  // ignored, because the popup is already closed
    EXPECT_EQ(Profile()->Progress.TrainingCompleted, ends) << wins;
    // Reads the flag and clears it in one step. It must be set exactly when the training has
    // ended.
    EXPECT_EQ(std::exchange(Profile()->updateNeeded, false), ends)
        << "pages that depend on the training must be updated";
  }
  Play(0.1f);
  // The last case skipped the training, so a sign-in on another device must find it completed.
  // This shows that the progress reached the service and not just the local profile.
  EXPECT_TRUE(SignInOn("tablet").Stored<PlayerSettingsData::PlayerProgress>("Progress").TrainingCompleted);
}

}
