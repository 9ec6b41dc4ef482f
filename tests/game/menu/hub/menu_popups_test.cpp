#include "game/menu/welcome/level_up.h"

#include "engine/input/input.h"
#include "engine/ui/widgets.h"
#include "game/menu/shell/shell_popups.h"
#include "game/menu/tournament/tournament_popups.h"
#include "tests/game/menu/hub/menu_test.h"

namespace {

class MenuPopupsTest : public MenuTest {};

TEST_F(MenuPopupsTest, LoadingScreensStayForTwoAndAHalfSeconds) {
  OpenMenu();
  hub->ShowLoading(0);
  Play(1);
  hub->HideLoading();
  Play(1.4f);
  EXPECT_TRUE(IsLoading());
  Play(0.2f);
  EXPECT_FALSE(IsLoading());

  std::string left;
  hub->LeaveMenu([&left] { left += "by one way"; });
  Play(1);
  hub->LeaveMenu([&left] { left += "by another"; });
  hub->HideLoading();  // the player leaves nevertheless
  Play(1.4f);
  EXPECT_EQ(left, "");
  Play(0.2f);
  EXPECT_EQ(left, "by another");
  EXPECT_TRUE(IsLoading());
}

// The news wait for the rewards, which haven't been answered yet. Both wait for the player.
TEST_F(MenuPopupsTest, NothingAppearsWhileThePlayerIsBusy) {
  OpenMenu();
  std::string shown;
  using enum PopupQueue::Turn;
  PopupQueue::Add(Offer, [&] { shown += "offer "; });
  PopupQueue::Add(WhatIsNew, [&] { shown += "news "; });
  PopupQueue::Expect(Reward);
  Play(1);
  EXPECT_EQ(shown, "");
  auto& open = AddPopup<PopupNextTournamentSoonView>();
  for (auto* part : {&open.descriptionSoon, &open.descriptionIn}) *part = &open.Owner().AddChild("part");
  open.Show();
  PopupQueue::Add(Reward, [&] { shown += "reward "; });
  PopupQueue::Expect(Reward);  // another reward
  PopupQueue::Add(Reward, [&] { shown += "another "; });
  Play(1);
  EXPECT_EQ(shown, "");
  open.Close();
  PlayFrame();
  EXPECT_EQ(shown, "reward ");
  Play(0.2f);
  EXPECT_EQ(shown, "reward another news ");
  Play(2);  // the menu is visible, and the player presses nothing
  EXPECT_EQ(shown, "reward another news offer ");

  PopupQueue::Expect(Level);  // without an answer, the others only wait for a short time
  PopupQueue::Add(Offer, [&] { shown += "again"; });
  Play(16);
  EXPECT_EQ(shown, "reward another news offer again");

  // Offers wait while the player moves the pointer. Otherwise, a click meant for a button could hit the
  // offer.
  PopupQueue::Add(Offer, [&] { shown += ", late"; });
  for (float x = 0; x < 50; ++x) Input::FeedPointer({x, 9}), PlayFrame();
  Play(1);
  EXPECT_EQ(shown, "reward another news offer again");
  Play(2);
  EXPECT_EQ(shown, "reward another news offer again, late");
}

TEST_F(MenuPopupsTest, WaitingPopupsAppearOneAfterTheOther) {
  OpenMenu();
  auto& notFound = AddPopup<PopupPlayersNotFoundView>();
  auto& training = AddPopup<PopupTrainingCompletedView>();
  training.winState = &training.Owner().AddChild("won");
  training.loseState = &training.Owner().AddChild("lost");
  auto& levelUp = AddPopup<PopupNewExperienceLevelView>();
  Assemble(levelUp);
  MainSceneConnection::playersNotFound = true;
  economy.rules.levelRewards = {{}};  // the popup in this test has no cards
  manager.PlayFabStore().MatchEnded(9, 1, 1, false, 0);
  Profile()->Progress.CurrentLevel += 3;
  manager.SetUserData("Progress", JsonText(Profile()->Progress), true);

  hub->OnMenuShown.Raise();
  Play(0.1f);
  EXPECT_TRUE(notFound.Owner().ActiveSelf());
  EXPECT_FALSE(training.Owner().ActiveSelf());
  notFound.Close();
  hub->OnMenuShown.Raise();
  Play(0.2f);
  EXPECT_TRUE(training.Owner().ActiveSelf());
  EXPECT_FALSE(levelUp.Owner().ActiveSelf());
  training.OnContinueButtonClick();
  Play(0.2f);
  for (int further = 2; further >= 0; --further) {
    EXPECT_TRUE(levelUp.Owner().ActiveSelf()) << further;
    EXPECT_EQ(levelUp.NewExperienceLevelCounter, further);
    EXPECT_EQ(levelUp.NextLevelText->text, Format("{0:00}", 5 - further));
    levelUp.Close();
    Play(0.2f);
  }
  hub->OnMenuShown.Raise();
  Play(0.2f);
  EXPECT_FALSE(training.Owner().ActiveSelf() || levelUp.Owner().ActiveSelf())
      << "each popup must appear only once";
}

}
