// What a player meets in the menu before his first match with others.
#include "game/menu/social/first_visit.h"

#include "engine/storage/settings.h"
#include "engine/ui/input_field.h"
#include "game/match/main_scene_connection.h"
#include "tests/game/backend/account_test.h"

namespace {

// Holds a name popup with only the parts that these tests look at.
class FirstVisitTest : public AccountTest {
 protected:
  FirstVisitTest() {
    // The popup is hidden while its fields are filled, so it first opens when a test activates it.
    auto& hidden = CreateHidden("Popup");
    name = &hidden.Add<PlayerNamePopupView>();
    name->inputField = &Child<InputField>(hidden, "field");
    name->defaultHint = &hidden.AddChild("hint");
    name->rejectHint = &hidden.AddChild("refused");
  }
  // Whether the name was taken.
  bool Choose(const std::string& text) {
    name->Owner().SetActive(true);
    name->inputField->text = text;
    name->OnSignInButtonClick();
    // The answer of the service arrives during this time; the popup closes only if the name was
    // accepted.
    Play(0.1f);
    return !name->Owner().ActiveSelf();
  }
  Ref<PlayerNamePopupView> name;
};

TEST_F(FirstVisitTest, ANameIsProposedAndNobodyIsCalledLikeABot) {
  Start();
  name->Owner().SetActive(true);
  const std::string proposed = name->inputField->text;
  // "Guest " has 6 characters, so 9 more follow.
  EXPECT_EQ(proposed.size(), 15u);
  EXPECT_TRUE(proposed.starts_with("Guest "));

  ASSERT_FALSE(Store().BotSettings().Bots.empty());
  // The first name belongs to a bot, the second is too short with two letters.
  for (const std::string& refused : {Store().BotSettings().Bots.front().Name, std::string("Al")}) {
    EXPECT_FALSE(Choose(refused)) << refused;
    EXPECT_TRUE(name->rejectHint->ActiveSelf());
    EXPECT_FALSE(name->defaultHint->ActiveSelf());
  }
  // The blanks around the name are removed before it is stored.
  EXPECT_TRUE(Choose("  Ann "));
  EXPECT_EQ(login.LoggedInUserInfo->displayName, "Ann");
  EXPECT_TRUE(Choose("Ann")) << "his own name is no reason to stay";
}

TEST_F(FirstVisitTest, ATakenNameStaysToBeMended) {
  // Another player takes the name first, in a game of his own.
  Game bob = NewGame("bob's");
  bob.SignIn("bob");
  bob.Ask("SetDisplayName", {{"name", "Bob"}});
  Start();
  EXPECT_FALSE(Choose("Bob"));
  // The refused text stays in the field, so the player can change it instead of starting again.
  EXPECT_EQ(name->inputField->text, "Bob");
  EXPECT_TRUE(name->rejectHint->ActiveSelf());
}

TEST_F(FirstVisitTest, TheTrainingEndsAsThePlayerSays) {
  Start();
  auto& popup = CreateHidden("Training").Add<PopupTrainingCompletedView>();
  popup.winState = &popup.Owner().AddChild("won");
  popup.loseState = &popup.Owner().AddChild("lost");
  int checks = 0;
  popup.OnCheckPopups = [&] { ++checks; };

  using Popup = PopupTrainingCompletedView;
  struct Case {
    int wins;
    void (Popup::*answer)();
    bool ends;
  };
  // Continuing never ends the training and skipping always does. Closing the popup ends it only
  // after a win.
  for (const auto& [wins, answer, ends] : {
           Case{0, &Popup::Close, false},
           Case{0, &Popup::OnContinueButtonClick, false},
           Case{0, &Popup::OnSkipButtonClick, true},
           Case{1, &Popup::Close, true},
           Case{1, &Popup::OnContinueButtonClick, false},
           Case{1, &Popup::OnSkipButtonClick, true},
       }) {
    // The wins have to be set before the popup is activated, because it chooses between its two
    // states when it opens.
    manager.SetStatistics("NumOfWins", wins);
    // An earlier case may have ended the training, so each one starts from false.
    Profile()->Progress.TrainingCompleted = false;
    checks = 0;
    popup.Owner().SetActive(true);
    EXPECT_EQ(popup.winState->ActiveSelf(), wins > 0);
    EXPECT_EQ(popup.loseState->ActiveSelf(), wins == 0);
    (popup.*answer)();
    (popup.*answer)();  // it is hidden: a second press does nothing
    // One check for two presses shows that the second was ignored.
    EXPECT_EQ(checks, 1);
    EXPECT_EQ(Profile()->Progress.TrainingCompleted, ends) << wins;
  }
}

}
