// Popups that appear on their own when the real menu opens.
#include "app/rooms.h"
#include "app/services.h"
#include "content/economy/economy.h"
#include "engine/picture/screen.h"
#include "engine/storage/files.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/scroll_view.h"
#include "game/account/leagues.h"
#include "game/framework/platform/ads_manager.h"
#include "game/framework/texts/localization_text.h"
#include "game/match/rules/utility_helper.h"
#include "game/menu/parts/your_reward.h"
#include "game/menu/results/lootbox.h"
#include "game/menu/shell/shell_popups.h"
#include "game/menu/welcome/boxes_left.h"
#include "game/menu/welcome/daily_bonus.h"
#include "game/menu/welcome/level_up.h"
#include "game/menu/welcome/new_league.h"
#include "services/panels/panel.h"
#include "services/rooms/client.h"
#include "tests/app/menu/in_menu.h"
#include "tests/support/shop.h"

namespace {

// Runs the real main menu against services inside the test and checks which popups appear on their
// own, in which order, and how they take hurried input. A test first creates a reason for news, by
// recording wins in the store or by changing the player's progress and sending it, and then loads
// MainScene. From there Play and PlayFrame advance the game in small steps, while popups are
// looked up by type and closed by keys, clicks or the popup manager. The last test uses the
// backend fixture instead, because it needs a server with another version.
class MenuNewsTest : public InMenu<WorldTest> {
 protected:
  // StartRooms takes what StartServices returns, so the services start first.
  MenuNewsTest() { StartRooms({}, StartServices({{}, Files::PlayerFolder() / "services", false})); }

  // Records a won match, then reads the combined info again and lets half a second pass, so that
  // the profile in the game can catch up with what the match has changed.
  static void WinMatch() {
    Own::Store().MatchEnded(9, 1, 1, true, 15);
    Own::Store().GetCombinedInfo();
    Play(0.5f);
  }
  // Loads the menu as after a match that has raised the player's level by two.
  static void ReturnTwoLevelsHigher() {
    // Two levels at once make two popups of the same type due, one directly after the other.
    Progress().CurrentLevel += 2;
    PlayFabManager::Instance()->SetUserData("Progress", JsonText(Progress()), true);
    Scenes::Load("MainScene");
  }

  // Closes every popup that appears, and lists them. If there are boxes, opens the first one. Popups that are
  // open at the same time are in brackets.
  std::string ReadAll(float seconds) {
    std::string seen;
    // Looks twice per second, and 0.5 has no rounding error as a float, so ReadAll(25) makes
    // exactly 50 rounds. A popup that outlasts a round is listed again.
    for (float passed = 0; passed < seconds; passed += 0.5f) {
      Play(0.5f);
      std::string open;
      for (const PopupView* popup : FindAll<PopupView>()) open += popup->TypeName() + " ";
      if (Panel::Top()) open += "offer ";
      // A space follows each name, so the number of spaces is the number of things open. Two
      // popups A and B give "[A B ] ", while a single one stays "A ".
      if (std::ranges::count(open, ' ') > 1) open = "[" + open + "] ";
      seen += open;
      if (Panel::Top()) Panel::Top()->Decline();
      // The box is tapped before the popup around it is closed below. Only the front one is tapped
      // in a round.
      if (const auto boxes = FindAll<LootboxController>(); !boxes.empty()) Tap(*boxes.front());
      PopupManager::Instance()->CloseCurrentPopup();
    }
    return seen;
  }
};

using OldServerTest = InMenu<BackendTest>;

TEST_F(MenuNewsTest, PopupsAppearOneAtATimeAndInOrder) {
  EnterMenu("Ann");
  WinMatch();
  Progress().TrainingCompleted = false;
  // Level 3 is the reason for two level popups in the expected list.
  Progress().CurrentLevel = 3;
  PlayFabManager::Instance()->SetUserData("Progress", JsonText(Progress()), true);
  Play(0.5f);
  // With this text stored, the popup about what is new is due as well, and it must come before the
  // others.
  Settings::SetText("LatestVersionPopupWhatIsNewShow", "1.0");
  Scenes::Load("MainScene");
  // The list has no brackets and no "offer", so it also proves that no two popups were open
  // together at a look and that no panel interrupted them. The crate must follow its league, and
  // the reward its crate.
  EXPECT_EQ(ReadAll(25),
            "PopupWhatIsNew PopupBoxesLeftView PopupTrainingCompletedView PopupNewExperienceLevelView "
            "PopupNewExperienceLevelView PopupNewLeagueView PopupCrateView PopupYourRewardView "
            "PopupTournamentUnlockedView ");
}

// The reward for each level must first be requested.
TEST_F(MenuNewsTest, TheMenuStaysDarkBetweenTwoNewLevels) {
  EnterMenu("Ann");
  ReturnTwoLevelsHigher();
  // Goes frame by frame, because even a single frame in which the battle button could be pressed
  // would be an error. The limit of 500 frames ends the wait if no popup comes, and the first
  // ASSERT_TRUE below then fails.
  for (int frame = 0; frame < 500 && !Find<PopupNewExperienceLevelView>(); ++frame) {
    PlayFrame();
    ASSERT_FALSE(CanPress("btnBattle")) << "the menu must not appear before its first popup";
  }
  // Looks the object up again at each call and reads whether its image is enabled, which is the
  // darkness that covers the menu while no popup does so itself.
  const auto isDark = [] { return FindByName("Popups")->Get<Image>()->Enabled(); };
  for (int level = 0; level < 2; ++level) {
    Play(5);
    ASSERT_TRUE(Find<PopupNewExperienceLevelView>());
    EXPECT_FALSE(isDark()) << "the popup itself darkens the menu";
    // Key down and key up are fed in separate frames. The state between them is the gap between
    // two popups, which a complete press would skip.
    Input::FeedKey(Key::Escape, true);
    PlayFrame();
    EXPECT_TRUE(IsPictureKept()) << "the next popup only comes in the next frame";
    Input::FeedKey(Key::Escape, false);
    PlayFrame();
    // After the first popup another one is due, so the darkness has to bridge the gap. After the
    // second one nothing follows, and it must be gone.
    EXPECT_EQ(isDark(), level == 0);
    EXPECT_FALSE(CanPress("btnBattle")) << "players hardly see it";
  }
}

TEST_F(MenuNewsTest, ArrowsShowThatTheNewItemsContinue) {
  EnterMenu("Ann");
  // Five new guns make the row of new items long enough to scroll.
  for (int i = 0; i < 5; ++i) Own::Profile()->Weapons[i]->JustUnlocked = true;
  const auto* level = ShowPopup<PopupNewExperienceLevelView>();
  Play(3);
  // After 3 seconds the items are still being presented. After the 4 further seconds below, the
  // arrows may appear.
  EXPECT_FALSE(FindByName("arrow_right"))
      << "the arrow must wait until the new things have been shown one after the other";
  Play(4);
  // Position 1 is the right end, where only the left arrow makes sense. Position 0 is the left
  // end, where only the right one does.
  for (const bool atEnd : {true, false}) {
    level->scroll->SetHorizontalPosition(atEnd ? 1 : 0);
    Play(0.1f);
    EXPECT_EQ(FindByName("arrow_left") != nullptr, atEnd);
    EXPECT_EQ(FindByName("arrow_right") != nullptr, !atEnd);
  }
}

TEST_F(MenuNewsTest, ADoubleClickDoesntCloseTheNextPopup) {
  EnterMenu("Ann");
  WinMatch();
  Scenes::Load("MainScene");  // asks which boxes are left, and sees the new league
  for (int frame = 0; frame < 700 && !Find<PopupBoxesLeftView>(); ++frame) PlayFrame();
  Play(0.7f);  // a hurried player
  ASSERT_TRUE(Find<PopupBoxesLeftView>());
  // The first click closes the popup about the boxes. The second one then falls on the league
  // popup that has taken its place, and must have no effect there.
  DoubleClick(*FindByName("btnClose"));
  EXPECT_FALSE(Find<PopupBoxesLeftView>());
  EXPECT_TRUE(Find<PopupNewLeagueView>());
  // Half a second later a single press must work again, so the protection from double clicks may
  // not last longer than that.
  Play(0.5f);
  Press("btnOpen");
  EXPECT_FALSE(Find<PopupNewLeagueView>());
}

// Closing this question after a win ends the training for good.
TEST_F(MenuNewsTest, ImpatientPressesOfTheBackKeyAnswerNoUnreadQuestion) {
  EnterMenu("Ann");
  WinMatch();
  EndTraining(false);
  Scenes::Load("MainScene");
  for (int frame = 0; frame < 700 && !Find<PopupBoxesLeftView>(); ++frame) PlayFrame();
  Play(2);
  ASSERT_TRUE(Find<PopupBoxesLeftView>());
  // A press takes 0.04 s and the pause 0.15 s, so the presses follow each other every 0.19 s. The
  // first ones may close the popup about the boxes, but none of the six may answer the question
  // behind it.
  for (int press = 0; press < 6; ++press, Play(0.15f)) ::Press(Key::Escape);
  EXPECT_TRUE(Find<PopupTrainingCompletedView>());
  EXPECT_FALSE(Progress().TrainingCompleted);
  // Together with the last pause of the loop, 0.35 s have passed since the last press. The next
  // one counts as deliberate and closes the question.
  Play(0.2f);
  ::Press(Key::Escape);
  EXPECT_FALSE(Find<PopupTrainingCompletedView>());
}

TEST_F(MenuNewsTest, TheBackKeyRightAfterAClickDoesntCloseTheNextLevel) {
  EnterMenu("Ann");
  ReturnTwoLevelsHigher();
  Play(8);
  ASSERT_TRUE(Find<PopupNewExperienceLevelView>());
  Drag(*FindByName("btnClose"), {0, 0});  // Tap would wait
  // The first press comes 0.15 s after the click and the second 0.15 s after the first, and both
  // must be ignored. The third follows a pause of 0.4 s and closes the popup. Each check stands
  // before its press, so it judges the effect of the previous one.
  for (const float pause : {0.15f, 0.15f, 0.4f}) {
    Play(pause);
    EXPECT_TRUE(Find<PopupNewExperienceLevelView>());
    ::Press(Key::Escape);
  }
  EXPECT_FALSE(Find<PopupNewExperienceLevelView>());
}

TEST_F(MenuNewsTest, OnlyHastyPressesOfTheBackKeyLeaveTheNextLevelOpen) {
  EnterMenu("Ann");
  // The pause starts when the first press is over. After 0.26 s the second press must still be
  // ignored, and after 0.36 s it must work, so the limit lies between the two. Someone who changes
  // the limit must keep it there.
  for (const auto& [pause, isHasty] : {std::pair(0.26f, true), std::pair(0.36f, false)}) {
    ReturnTwoLevelsHigher();
    Play(8);
    ::Press(Key::Escape);  // takes 0.04 s
    Play(pause);
    // The second level must already be shown at this time, otherwise the press would prove
    // nothing.
    ASSERT_TRUE(Find<PopupNewExperienceLevelView>());
    ::Press(Key::Escape);
    EXPECT_EQ(Find<PopupNewExperienceLevelView>() != nullptr, isHasty);
    // In the hasty round a popup is still open. It must go, or the next round would start with it.
    PopupManager::Instance()->CloseAllPopups();
  }
}

// Both levels are shown by the same popup, with the same button.
TEST_F(MenuNewsTest, ASlowDoubleClickDoesntCloseTheNextLevel) {
  EnterMenu("Ann");
  ReturnTwoLevelsHigher();
  Play(8);
  const auto* level = Find<PopupNewExperienceLevelView>();
  ASSERT_TRUE(level);
  // Copies the text, because the popup stays the same object and replaces the text when it shows
  // the second level.
  const std::string first = level->CurLevelText->text;
  const Target close = *FindByName("btnClose");
  // The second click comes 0.4 s after the first and must still count as part of a double click,
  // although a key press after 0.36 s already works. After a further 0.6 s the click below is
  // accepted.
  for (const float pause : {0.4f, 0.6f}) {
    Drag(close, {0, 0});  // Tap would wait
    Play(pause);
  }
  EXPECT_TRUE(Find<PopupNewExperienceLevelView>());
  // A different text proves that the first click did lead to the second level, so the popup isn't
  // just stuck.
  EXPECT_NE(level->CurLevelText->text, first);
  Drag(close, {0, 0});
  EXPECT_FALSE(Find<PopupNewExperienceLevelView>());
}

TEST_F(MenuNewsTest, ImpatientClicksDontHideTheContentsOfANewLeaguesCrate) {
  EnterMenu("Ann");
  WinMatch();
  RememberLeague(PlayFabManager::Instance()->TryGetLeague(-1)->Name);  // the results of the match do this
  PopupManager::Instance()->CloseAllPopups();
  ShowPopup<PopupNewLeagueView>();
  Play(1);
  // The place is measured once, so all clicks go to the same point of the screen, whatever appears
  // there after the button.
  const Vec2 place = ScreenRectOf(*FindByName("btnOpen")).Centre();
  float crateShown = 0;  // seconds
  // Twelve clicks of 0.2 s take 2.4 s. Each of the 24 steps that finds the crate adds 0.1 s, so at
  // least about 14 of them must have seen it, and the reward must still be reached by the end.
  for (int click = 0; click < 12; ++click) {
    for (const bool isDown : {true, false}) {
      Input::FeedTouch(0, isDown, place);
      Play(0.1f);
      crateShown += Find<PopupCrateView>() ? 0.1f : 0;
    }
  }
  EXPECT_GE(crateShown, 1.4f);
  EXPECT_TRUE(Find<PopupYourRewardView>());
}

// The player has always pressed "next match", which doesn't lead through the menu.
TEST_F(MenuNewsTest, LeaguesReachedInARowAllGiveTheirCrates) {
  EnterMenu("Ann");
  for (int match = 0; match < 6; ++match) {
    clock.Advance(600);
    WinMatch();
    RememberLeague(PlayFabManager::Instance()->TryGetLeague(-1)->Name);  // the results of the match do this
  }
  Scenes::Load("MainScene");
  std::string seen;
  // Fifty rounds of half a second are 25 seconds. Each round closes the popup it has noted, so a
  // league or crate that came twice would also be in the text twice.
  for (int half = 0; half < 50; ++half) {
    Play(0.5f);
    if (const auto* league = Find<PopupNewLeagueView>()) seen += league->bigTitle->Get<Text>()->text + " ";
    if (Find<PopupCrateView>()) seen += "crate ";
    if (Panel::Top()) Panel::Top()->Decline();
    PopupManager::Instance()->CloseCurrentPopup();
  }
  EXPECT_EQ(seen, "Bronze League crate Silver League crate ");
}

TEST_F(MenuNewsTest, PlayersWhoHaveWonCanTrainSomeMore) {
  EnterMenu("Ann");
  EndTraining(false);
  PlayFabManager& backend = *PlayFabManager::Instance();
  // Gives one answer to the question about the training and returns whether free-for-all is in
  // training afterwards. It reads the profile again before that, so an answer that was only kept
  // in the game would not pass.
  const auto answer = [&backend](const char* button) {
    ShowPopup<PopupTrainingCompletedView>();
    Play(0.1f);
    Press(button);
    Play(0.1f);
    Own::Store().GetCombinedInfo();  // another device reads the same
    Play(0.5f);
    return backend.InTraining(GameMode::FFA);
  };
  EXPECT_TRUE(answer("btnContinue"));
  clock.Advance(600);
  WinMatch();
  EXPECT_FALSE(backend.InTraining(GameMode::FFA)) << "the first win ends it until the player is asked again";
  EXPECT_TRUE(answer("btnContinue"));
  EXPECT_FALSE(backend.InTraining(GameMode::GV)) << "friends must be able to join them against monsters";
  EXPECT_FALSE(answer("btnSkip"));
}

// The player has won two matches and has eight boxes left.
TEST_F(MenuNewsTest, MoreThanNineBoxesCanBeOpened) {
  EnterMenu("Ann");
  // Calls the store directly instead of WinMatch. Half a second after both matches is enough here,
  // as the menu is loaded afterwards.
  for (int match = 0; match < 2; ++match) Own::Store().MatchEnded(9, 1, 1, true, 15);
  Play(0.5f);
  Scenes::Load("MainScene");
  Play(5);
  ASSERT_TRUE(Find<PopupBoxesLeftView>());
  auto& page = *Find<PopupBoxesLeftView>()->boxes;
  const auto openAll = [] {
    for (auto* box : FindAll<LootboxController>()) Tap(*box);
  };
  // The video adds two boxes to the eight. The page shows nine, so opening all of them leaves 10 -
  // 9 = 1.
  AdsManager::Instance()->OnRewardedVideoFinishedEvent.Raise();
  Play(1.5f);
  openAll();
  Play(0.5f);
  EXPECT_EQ(page.View().AvailableBoxesHint->text, "1");
  // Unlocking adds three more: 1 + 3 = 4.
  Tap(page.View().BtnUnlockAll);
  Play(0.5f);
  EXPECT_EQ(page.View().AvailableBoxesHint->text, "4");
  // Gives the page time to replace the nine opened boxes with new ones. Four of these can be
  // opened, which leaves 0 available and 9 - 4 = 5 closed.
  Play(4);
  openAll();
  Play(0.5f);
  EXPECT_EQ(page.View().AvailableBoxesHint->text, "0");
  EXPECT_EQ(page.ClosedBoxesNumber(), 5);
  // With nothing left to open, the next visit to the menu must not mention boxes.
  Scenes::Load("MainScene");
  EXPECT_THAT(ReadAll(10), testing::Not(testing::HasSubstr("Boxes")));
}

TEST_F(MenuNewsTest, AfterTheDailyGiftTheNextOneIsAnnounced) {
  EnterMenu("Ann");
  const auto now = static_cast<int>(kv_UtilityHelper::GetUnixTimestamp(Own::Store().UtcNow()));
  constexpr int kDay = 24 * 60 * 60, kLeft = 60;
  // The last gift was requested a day less 60 seconds ago, so the next one is due in 60 seconds.
  Progress().DailyBonus = {.TimeLastRequest = now - kDay + kLeft, .Day = 3};
  PlayFabManager::Instance()->SetUserData("Progress", JsonText(Progress()), true);
  Play(0.5f);
  Scenes::Load("MainScene");
  // Closing the other news takes 10 of these seconds, and the two short waits take one more. About
  // 49 are left, which is why the text must start with "00:00:4".
  ReadAll(10);
  ShowPopup<PopupDailyBonusView>();
  Play(0.5f);
  auto& gifts = *Find<PopupDailyBonusView>();
  EXPECT_FALSE(gifts.ClaimBtn->Owner().Active());
  EXPECT_TRUE(gifts.timeToNext->ActiveAndEnabled());
  EXPECT_TRUE(gifts.timeToNext->text.starts_with("00:00:4")) << gifts.timeToNext->text;
  // Waits longer than the time that is left, so the countdown must give way to the hint about the
  // next visit.
  Play(kLeft);
  EXPECT_FALSE(gifts.timeToNext->ActiveAndEnabled());
  EXPECT_TRUE(gifts.onNextVisit->Active());

  // A reference into the profile, so that assigning to it changes what the popup reads when it is
  // shown again.
  std::string& cup = Own::Profile()->Tournament.currentTournament;
  // With a tournament the popup must point to the career, and without one to the next visit. It is
  // closed and shown again each time, because it chooses the hint when it opens.
  for (const char* id : {"cup", ""}) {
    cup = id;
    gifts.Close();
    ShowPopup<PopupDailyBonusView>();
    EXPECT_EQ(gifts.inCareer->Active(), !cup.empty());
    EXPECT_EQ(gifts.onNextVisit->Active(), cup.empty());
  }

  gifts.OnBtnClaimClick();  // a minute after the next gift was available
  Play(0.5f);
  ShowPopup<PopupDailyBonusView>();
  // The claim has started a new day, of which about a second has passed.
  EXPECT_TRUE(gifts.timeToNext->text.starts_with("23:59:")) << gifts.timeToNext->text;
}

// The old server's rooms might reject the player, and then none of the other news would appear.
TEST_F(OldServerTest, IsReportedBeforeConnectingToItsRooms) {
  economy = LoadEconomy().backend;
  BackendOptions options = Options();
  // The server is given a version of its own here, and the game must answer with a panel before it
  // turns to the rooms.
  options.applicationVersion = "1.0.9";
  BackendServer old(data, economy, clock, dice, options);
  BackendClient::SetShared(std::make_unique<BackendClient>(old));
  Scenes::Load("MainScene");
  Play(3);
  EXPECT_TRUE(Panel::Top());
  EXPECT_FALSE(Rooms::IsConnecting() || Rooms::IsConnected());
  // The shared client was made from a server that is local to this test, so it has to go before
  // that server does.
  BackendClient::SetShared(nullptr);
}

}
