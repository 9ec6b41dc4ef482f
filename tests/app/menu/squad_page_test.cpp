// The squad page, and invitations over the menu. Other players send requests to the backend directly.
#include "app/rooms.h"
#include "app/service_host.h"
#include "engine/storage/files.h"
#include "engine/ui/pointer.h"
#include "engine/ui/scroll_view.h"
#include "game/account/connection_popups.h"
#include "game/framework/texts/localization_text.h"
#include "game/match/rules/room_menu.h"
#include "game/menu/shell/menu_hud.h"
#include "game/menu/squad/lobby_popups.h"
#include "game/menu/squad/map_item.h"
#include "game/menu/squad/notification_item.h"
#include "game/menu/upgrades/notification_panel.h"
#include "game/menu/welcome/level_up.h"
#include "game/widgets/navigation.h"
#include "game/widgets/toggle_button.h"
#include "services/rooms/client.h"
#include "tests/app/menu/in_menu.h"
#include "tests/app/menu/squad_places.h"
#include "tests/support/shop.h"

namespace {

// Plays the menu as Ann while other players act through the same backend, all in one process.
// Tests enter the menu, put players into the list of recent ones with Meet, press buttons by name
// and let time pass with Play. They then compare SquadPlaces, which reads the squad on the page,
// or Notices, which reads the messages over the menu. What another player does reaches the screen
// when the game next asks for invitations, hence the many waits of kPoll; Ann's own presses need
// far less time.
class SquadPageTest : public InMenu<BackendTest> {
 protected:
  // `host` can be used here although it is declared last, because all members are constructed
  // before this body runs.
  SquadPageTest() {
    BackendClient::SetShared(std::make_unique<BackendClient>(host.Backend()));
    StartRooms({}, [](auto...) { return true; });
  }
  // Uses the same backend object as the shared client above, so a change made through one is
  // visible through the other.
  BackendAnswer Answer(const BackendRequest& request) override { return host.Backend().Handle(request); }

  // Appends without looking for duplicates, and the order of calls matters: InviteTheFirst invites
  // the player who was added first.
  void Meet(const Game& player, const std::string& name) {
    Progress().RecentPlayers.push_back({name, player.id});
  }
  // The parameter hides the fixture's member of the same name: here it is the inviting player, not
  // the service. The room's name follows from that player's id, so several invitations from one
  // player lead to the same room.
  static void Invite(Game& host) {
    host.Result("invitePlayer", {{"playFabId", OwnId()}, {"room", "room of " + host.id}, {"region", "eu"}});
  }
  // Asks from the inviter's side and looks for Ann's id anywhere in the answer. It therefore tells
  // whether the backend still lists her, but not whether she has answered.
  static bool IsInvited(Game& host) {
    return JsonText(host.Result("checkInvitation")).find(OwnId()) != std::string::npos;
  }
  static void InviteTheFirst() {  // the first of the players she has met
    Press("squad_recent");
    Play(2.5f);
    Press("btnInvite");
    Play(0.5f);
  }
  static void GatherAndInvite() {
    Press("btnBattle");
    Play(2);
    InviteTheFirst();
  }
  // Closes all popups that appear, and returns the levels announced by them.
  std::set<std::string> ReadLevels(float seconds) {
    std::set<std::string> levels;
    // The first round reads without closing anything. ReadLevels(0.5f) consists of that round
    // alone, so the popup stays open for whatever the test does next. ReadLevels(30) makes 60
    // rounds and tries to close a popup in 59 of them. A level that is seen in several rounds is
    // counted once, thanks to the set.
    for (float passed = 0; passed < seconds; passed += 0.5f, Play(0.5f)) {
      if (const auto* popup = Find<PopupNewExperienceLevelView>()) levels.insert(popup->CurLevelText->text);
      if (passed > 0) PopupManager::Instance()->CloseCurrentPopup();
    }
    return levels;
  }
  // Adds a space after every name, the last one included, so a single notice from Zoe reads "Zoe "
  // and no notice reads "".
  static std::string Notices() {
    std::string names;
    for (const auto* row : FindAll<NotificationItem>()) {
      // A row has one part for invitations to a squad and another for friend requests, each with
      // its own text for the name. The active part tells which text is in use.
      const Ref<Text>& name =
          row->inMatch->Active() ? row->inMatchPlayerNickName : row->inFriendsPlayerNickName;
      names += name->text + " ";
    }
    return names;
  }

  ServiceHost host{Files::PlayerFolder() / "services", LoadEconomy(), {}};
};

TEST_F(SquadPageTest, PlacesShowWhoIsInvitedReadyOrRemoved) {
  Game zoe = Player("Zoe"), max = Player("Max");
  EnterMenu("Ann");
  Meet(zoe, "Zoe");
  Meet(max, "Max");
  // The page hasn't been opened yet, so it is reached by its path below the menu.
  const SceneObject& page = *Find<MenuHUDController>()->Owner().FindChild("Pages/Squad");
  const SceneObject& hasNoFriends = *page.Get<MatchLobbyController>()->friendItems.emptyListHint;
  EXPECT_FALSE(hasNoFriends.ActiveSelf());  // until the list has loaded
  Press("btnBattle");
  Play(2);
  EXPECT_TRUE(hasNoFriends.ActiveSelf());
  EXPECT_EQ(SquadPlaces(), "Ann - - -");
  EXPECT_TRUE(Rooms::InRoom());
  InviteTheFirst();
  EXPECT_EQ(SquadPlaces(), "Ann Zoe? - -");
  // Zoe's row has no button to press any more, so the same name now leads to Max's row.
  Press("btnInvite");
  Play(0.5f);
  EXPECT_EQ(SquadPlaces(), "Ann Zoe? Max? -");

  zoe.Result("acceptInvitation");
  // Her answer went straight to the backend, and the page learns of it when it asks again.
  Play(kPoll);
  EXPECT_EQ(SquadPlaces(), "Ann Zoe Max? -");
  // Zoe is ready but Max hasn't answered, which is enough for START to ask first.
  Press("btnStart");
  Play(0.2f);
  EXPECT_TRUE(Find<PopupGuestsNotReadyView>());
  Press("btnStay");
  // The first such button belongs to Zoe's place. Max keeps the third place instead of moving up.
  Press("btnKickOut");
  EXPECT_EQ(SquadPlaces(), "Ann - Max? -");
  // The place is checked before and after the next poll, because an answer that still contained
  // Zoe would bring her back.
  Play(kPoll);
  EXPECT_EQ(SquadPlaces(), "Ann - Max? -");
  EXPECT_TRUE(CanPress("btnInvite"));  // Zoe can be invited again
}

TEST_F(SquadPageTest, NobodyElseCanBeInvitedUntilAPlaceIsFree) {
  EnterMenu("Ann");
  // Four players for three free places: Lou is the one left over.
  for (const char* name : {"Zoe", "Max", "Kim", "Lou"}) Meet(Player(name), name);
  GatherAndInvite();
  // Two more invitations after the one in GatherAndInvite fill the squad.
  for (int i = 0; i < 2; ++i) {
    Play(2);
    Press("btnInvite");
    Play(0.5f);
  }
  EXPECT_EQ(SquadPlaces(), "Ann Zoe? Max? Kim?");
  EXPECT_FALSE(CanPress("btnInvite"));
  Press("btnKickOut");
  Play(0.5f);
  // This press relies on the button working again now that a place is free.
  Press("btnInvite");
}

TEST_F(SquadPageTest, TheRowOfAnInvitedPlayerWhoGoesOfflineDoesntBlink) {
  Game zoe = Player("Zoe"), max = Player("Max");
  EnterMenu("Ann");
  Meet(zoe, "Zoe");
  Meet(max, "Max");
  GatherAndInvite();
  int changes = 0;
  bool isShown = true;
  // Looks ten times a second for 45 seconds, during which Zoe and Max send no requests.
  for (int tenth = 0; tenth < 450; ++tenth, Play(0.1f)) {
    // Stores the new state and yields the previous one, so each difference is one appearance or
    // disappearance. Vanishing for good gives 1 change, while a single blink before that would
    // give 3.
    const bool wasShown = std::exchange(isShown, FindByName("waitingForResponse") != nullptr);
    changes += isShown != wasShown;
  }
  EXPECT_FALSE(isShown);
  EXPECT_EQ(changes, 1) << "it must disappear once, when the player is known to be offline";
}

TEST_F(SquadPageTest, TheHostDoesntWaitForAGuestInATournament) {
  Game zoe = Player("Zoe");
  PlayerSettingsData::TournamentData cup;
  // The name of a current tournament in her stored data makes Zoe busy. Her place then shows "!"
  // instead of "?", and START doesn't count her among the guests to wait for.
  cup.currentTournament = "summer";
  zoe.Write("Tournament", cup);
  EnterMenu("Ann");
  Meet(zoe, "Zoe");
  GatherAndInvite();
  EXPECT_EQ(SquadPlaces(), "Ann Zoe! - -");
  Press("btnStart");  // no popup asks whether to wait for her
  Play(8);
  EXPECT_TRUE(Find<kv_RoomMenu>());
}

TEST_F(SquadPageTest, BattleStartsImmediatelyIfNobodyElseCanJoin) {
  // With nobody able to accept an invitation, "Battle" leads to the match by itself; START is
  // never pressed here.
  Rooms::SetOthersCanCome(false);
  EnterMenu("Ann");
  Press("btnBattle");
  Play(5);
  EXPECT_TRUE(Find<kv_RoomMenu>());
}

TEST_F(SquadPageTest, ADoubleClickOnBattleDoesntStartTheMatchAlone) {
  EnterMenu("Ann");
  DoubleClick(*FindByName("btnBattle"));
  Play(4);
  // START can still be pressed after 4 seconds, so the second click hasn't already started the
  // match.
  EXPECT_TRUE(CanPress("btnStart"));
}

// START appears where "Battle" was. The first press opens the page, and the second may belong to a double
// click.
TEST_F(SquadPageTest, TheThirdQuickPressOnBattleStartsTheMatch) {
  EnterMenu("Ann");
  int starts = 0;
  const SceneObject& page = *Find<MenuHUDController>()->Owner().FindChild("Pages/Squad");
  // The listener is added before the page opens, so no press on START can escape the count.
  page.Get<MatchLobbyController>()->View().btnStart->Get<Button>()->OnClick.Add([&starts] { ++starts; });
  // The place is measured now because "Battle" disappears with the first press. The touches below
  // go to this spot on the screen, whatever button is there by then.
  const Vec2 place = ScreenRectOf(*FindByName("btnBattle")).Centre();
  // The starts counted after each press: the first opens the page, the second comes too soon to
  // count, and the third is accepted. Each press lasts one frame down and one frame up, followed
  // by a pause of 0.4 seconds.
  for (const int expected : {0, 0, 1}) {
    for (const bool isDown : {true, false}) {
      Input::FeedTouch(0, isDown, place);
      PlayFrame();
    }
    EXPECT_EQ(starts, expected);
    Play(0.4f);
  }
}

TEST_F(SquadPageTest, LeavingAsksFirstAndReturnsToTheMenu) {
  EnterMenu("Ann");
  Press("btnBattle");
  Play(2);
  Press("btnBack");
  // Declining to leave must keep the squad as it is. Escape then has to ask the same question as
  // the button did.
  Press("btnStay");
  EXPECT_EQ(SquadPlaces(), "Ann - - -");
  ::Press(Key::Escape);
  Press("btnGoOn");
  EXPECT_FALSE(CanPress("btnBattle"));  // the hub ignores buttons until it has reached the lobby
  Play(1);
  // Opening the page a second time shows that leaving has left nothing behind that would prevent a
  // new squad.
  Press("btnBattle");
  Play(2);
  EXPECT_EQ(SquadPlaces(), "Ann - - -");
  Press("btnStart");
  Play(8);
  // The scene that has been loaded must be the one named in the properties of the room.
  EXPECT_EQ(Scenes::Active().name, Property<std::string>(Rooms::Room()->properties, "LevelName"));
}

TEST_F(SquadPageTest, OpeningTheSidePanelLeavesTheSquad) {
  EnterMenu("Ann");
  Press("btnBattle");
  Play(2);
  Press("btnMenu");
  // The side panel asks the same question as the back button, and agreeing must also end the stay
  // in the room.
  Press("btnGoOn");
  Play(1);
  EXPECT_FALSE(Rooms::InRoom());
  ::Press(Key::Escape);  // closes the panel without another question
  Press("btnBattle");
}

TEST_F(SquadPageTest, LosingTheConnectionBeforeItOpensIsReported) {
  EnterMenu("Ann");
  Own::Login().InvitePlayer("Zoe", "room");  // "Battle" has to end this squad first
  Play(0.5f);
  auto& hub = *Find<MainSceneConnection>();
  hub.BattleNow();
  // Waits at most ten frames for the popup that covers the menu during the request, so that the
  // connection is lost in the middle of opening the page.
  for (int i = 0; i < 10 && !Find<PopupPending>(); ++i) PlayFrame();
  hub.ShowPopupLostConnection();
  Play(1);
  // The page opens all the same, and the message about the connection must outlast the change.
  EXPECT_TRUE(Find<MatchLobbyController>());
  EXPECT_TRUE(Find<PopupLostConnectionView>());
}

TEST_F(SquadPageTest, TheQuestionAboutLeavingClosesWithThePage) {
  EnterMenu("Ann");
  Press("btnBattle");
  Play(2);
  Press("btnBack");
  // The room is left without an answer to the question. If the question stayed open, it would
  // cover the menu and "Battle" couldn't be pressed.
  Rooms::Leave();
  Play(2);
  EXPECT_TRUE(CanPress("btnBattle"));
}

TEST_F(SquadPageTest, TheQuestionAboutWaitingForGuestsClosesWithThePage) {
  Game zoe = Player("Zoe");
  EnterMenu("Ann");
  Meet(zoe, "Zoe");
  GatherAndInvite();
  Press("btnStart");
  // A poll without news mustn't close the question. Only leaving the room does so below.
  Play(kPoll);
  EXPECT_TRUE(Find<PopupGuestsNotReadyView>());  // Zoe hasn't answered yet
  Rooms::Leave();
  Play(2);
  EXPECT_FALSE(Find<PopupGuestsNotReadyView>());
}

// Accepting an invitation closes the message about the first new level.
TEST_F(SquadPageTest, AllNewLevelsAreAnnouncedAroundASquad) {
  Game zoe = Player("Zoe");
  EnterMenu("Ann");
  int level = Progress().CurrentLevel;
  // Each round raises the level by three. Starting from level 1, the first round expects "02",
  // "03" and "04", the second "05", "06" and "07".
  for (const bool playsMatch : {false, true}) {
    SCOPED_TRACE(playsMatch ? "a match" : "only the squad's page");
    Progress().CurrentLevel = level + 3;
    EndTraining(true);  // stores the level, too
    Scenes::Load("MainScene");
    Invite(zoe);
    // Long enough for both the message about the first level and Zoe's invitation to appear.
    Play(kPoll + 2);
    // Reads the open message without closing it, since accepting the invitation is what has to
    // close it.
    std::set<std::string> levels = ReadLevels(0.5f);
    Press("btnAccept");
    Play(3);
    // Returns to the menu as after a match, where the remaining levels must still be announced.
    if (playsMatch) Scenes::Load("MainScene");
    levels.merge(ReadLevels(30));
    // Increments `level` while checking, so that after the loop it equals the level set above and
    // the next round can build on it.
    for (int i = 0; i < 3; ++i) EXPECT_TRUE(levels.contains(Format("{0:00}", ++level))) << level;
  }
}

TEST_F(SquadPageTest, AGuestWhoIsNoLongerAFriendKeepsTheirPlace) {
  Game zoe = Player("Zoe");
  EnterMenu("Ann");
  // The two requests meet and make Ann and Zoe friends. That is why Zoe can be invited below
  // without Meet and without switching to the recent players.
  zoe.Result("requestFriend", {{"friendPlayFabId", OwnId()}});
  Own::Login().RequestFriend(zoe.id, false);
  Press("btnBattle");
  Play(3);
  Press("btnInvite");
  zoe.Result("acceptInvitation");
  Play(kPoll);
  EXPECT_EQ(SquadPlaces(), "Ann Zoe - -");
  // The place must depend on the squad, not on the list of friends from which Zoe was invited.
  Own::Login().RemoveFriend(zoe.id, true);
  Play(kPoll);
  EXPECT_EQ(SquadPlaces(), "Ann Zoe - -");
}

TEST_F(SquadPageTest, GuestsWhoBlockEachOtherStayInTheHostsSquad) {
  Game zoe = Player("Zoe"), max = Player("Max");
  // The same room name as in Invite, so Max is already in the squad that Ann joins later. Ann
  // therefore gets the last place, after Max.
  zoe.Result("invitePlayer", {{"playFabId", max.id}, {"room", "room of " + zoe.id}, {"region", "eu"}});
  max.Result("acceptInvitation");
  EnterMenu("Ann");
  Invite(zoe);
  Play(kPoll);
  Press("btnAccept");
  Play(4);
  EXPECT_EQ(SquadPlaces(), "Zoe Max Ann -");
  Own::Login().BlockPlayer(max.id, true);
  // Collects every distinct state seen in 4 seconds. If Max's place were empty in even one of the
  // 40 samples, the set would have a second element.
  std::set<std::string> seen;
  for (int tenth = 0; tenth < 40; ++tenth, Play(0.1f)) seen.insert(SquadPlaces());
  EXPECT_THAT(seen, testing::ElementsAre("Zoe Max Ann -")) << "Max's place mustn't blink";
}

TEST_F(SquadPageTest, TheOlderOfTwoInvitationsIsShownFirst) {
  Game zoe = Player("Zoe"), max = Player("Max");
  EnterMenu("Ann");
  Invite(zoe);
  Play(kPoll);
  EXPECT_EQ(Notices(), "Zoe ");
  Invite(max);
  Play(kPoll);
  // Max's invitation has arrived as well but waits until the first one is answered.
  EXPECT_EQ(Notices(), "Zoe ");
  Press("btnReject");
  Play(1);
  // Max's notice comes with the next poll, not in the moment when Zoe's disappears.
  EXPECT_EQ(Notices(), "");
  EXPECT_FALSE(IsInvited(zoe));
  Play(kPoll);
  EXPECT_EQ(Notices(), "Max ");
  // Rejecting Zoe's invitation must leave the one from Max untouched on the backend.
  EXPECT_TRUE(IsInvited(max));
}

TEST_F(SquadPageTest, ManyFriendRequestsAreShownInTurnWithoutBlockingTheMenu) {
  Game zoe = Player("Zoe");
  EnterMenu("Ann");
  // Holds the names that haven't been shown yet: nine fans and Zoe. Every notice seen removes its
  // name, and names seen before are simply not found.
  std::set<std::string> waiting{"Zoe"};
  for (int i = 0; i < 9; ++i) {
    const std::string name = "Fan " + ToText(i);
    Player(name).Result("requestFriend", {{"friendPlayFabId", OwnId()}});
    waiting.insert(name);
  }
  int lists = 0;
  Own::Login().OnFriendsListLoaded.Add([&](const auto&) { ++lists; });
  Play(5);
  Invite(zoe);
  // Looks every 5 seconds for a minute. The menu's buttons must work each time, however many
  // notices are waiting.
  for (int i = 0; i < 12; ++i) {
    Play(5);
    EXPECT_TRUE(CanPress("btnBattle"));
    EXPECT_TRUE(CanPress("btnEquipment"));
    const auto rows = FindAll<NotificationItem>();
    // Leaves room for Zoe's invitation beside four friend requests, the number that
    // ManyFriendRequestsCoverNoOtherPage expects.
    EXPECT_LE(rows.size(), 5u);
    for (const auto* row : rows) {
      waiting.erase(
          (row->Inviter().empty() ? row->inFriendsPlayerNickName : row->inMatchPlayerNickName)->text);
    }
  }
  EXPECT_THAT(waiting, testing::IsEmpty());
  EXPECT_EQ(lists, 3) << "the list must be loaded once after several notices have gone, not once for each";
}

// After the first click, the notice above moves down to that place.
TEST_F(SquadPageTest, ADoubleClickAnswersOneNoticeOnly) {
  EnterMenu("Ann");
  for (int i = 0; i < 4; ++i)
    Player("Fan " + ToText(i)).Result("requestFriend", {{"friendPlayFabId", OwnId()}});
  Play(kPoll);
  std::size_t left = 4;
  for (const char* answer : {"btnAccept", "btnReject"}) {
    // Checks the count and lowers it in one step. Accepting takes it from 4 to 3, rejecting from 3
    // to 2; a second answer from the same double click would make it one less.
    ASSERT_EQ(FindAll<NotificationItem>().size(), left--);
    // The buttons have the same names in all rows, so they are looked up below the last row.
    const SceneObject& lowest = *FindAll<NotificationItem>().back()->inFriends;
    DoubleClick(*lowest.FindChild(answer));
    EXPECT_EQ(FindAll<NotificationItem>().size(), left) << answer;
    Play(0.5f);
  }
}

TEST_F(SquadPageTest, ManyFriendRequestsCoverNoOtherPage) {
  EnterMenu("Ann");
  Press("btnStore");
  for (int i = 0; i < 5; ++i)
    Player("Fan " + ToText(i)).Result("requestFriend", {{"friendPlayFabId", OwnId()}});
  Play(kPoll);
  // Five requests are waiting, but none may cover the store. Back in the menu, four of them are
  // shown at once.
  EXPECT_EQ(Notices(), "");
  Press("btnBack");
  Play(kPoll);
  EXPECT_EQ(FindAll<NotificationItem>().size(), 4);
}

TEST_F(SquadPageTest, PressesOnANoticeDontReachThePageBehindIt) {
  Game zoe = Player("Zoe");
  EnterMenu("Ann");
  Press("btnStore");
  zoe.Result("requestFriend", {{"friendPlayFabId", OwnId()}});
  Play(kPoll);
  auto& panel = *Find<NotificationPanel>();
  panel.ShowSystem("menu_wait");
  Play(0.1f);
  // Checks both kinds of message: a friend request and a system message.
  for (const SceneObject* notice : {&Find<NotificationItem>()->Owner(), panel.system.object.Get()}) {
    const Rect rect = ScreenRectOf(*notice);
    // Probes the middle line of the notice every 20 units, starting 1 inside its left edge. At
    // each point there must be either no control or one that belongs to the notice, so a press
    // can't reach a button of the store.
    for (float x = rect.Min().x + 1; x < rect.Max().x; x += 20) {
      const SceneObject* control = Pointer::ControlAt({x, rect.Centre().y});
      EXPECT_TRUE(!control || control->IsBelow(*notice)) << control->Description();
    }
  }
}

TEST_F(SquadPageTest, OneOfTwoMutualInvitationsCanBeDeclined) {
  Game zoe = Player("Zoe");
  EnterMenu("Ann");
  Meet(zoe, "Zoe");
  Invite(zoe);
  GatherAndInvite();
  EXPECT_EQ(SquadPlaces(), "Ann Zoe? - -");
  // Zoe declines the first guest's place in Ann's squad, which is hers. Her own invitation to Ann
  // is a separate one and must remain.
  zoe.Result("resetInvitation", {{"inviter", OwnId()},
                                 {"allSockets", false},
                                 {"socket1", true},
                                 {"socket2", false},
                                 {"socket3", false}});
  Play(kPoll);
  EXPECT_EQ(SquadPlaces(), "Ann - - -");
  EXPECT_EQ(Notices(), "Zoe ");
  Press("btnReject");
  Play(1);
  EXPECT_EQ(SquadPlaces(), "Ann - - -");
  EXPECT_FALSE(IsInvited(zoe));
}

TEST_F(SquadPageTest, AnInvitedHostKeepsLeadingTheirSquad) {
  Game zoe = Player("Zoe"), max = Player("Max");
  EnterMenu("Ann");
  Meet(zoe, "Zoe");
  GatherAndInvite();
  // From here on Ann leads a squad and is invited to another. The steps below change her own squad
  // while the notice from Max stays unanswered.
  Invite(max);
  Play(kPoll);
  EXPECT_EQ(Notices(), "Max ");
  Press("btnKickOut");
  Play(0.5f);
  EXPECT_EQ(SquadPlaces(), "Ann - - -");
  Press("btnInvite");
  Play(0.5f);
  EXPECT_EQ(SquadPlaces(), "Ann Zoe? - -");
  EXPECT_EQ(Notices(), "Max ");
  Press("btnStart");
  Play(0.2f);
  EXPECT_TRUE(Find<PopupGuestsNotReadyView>());
  zoe.Result("acceptInvitation");
  // Zoe's answer arrives while the question about waiting is open, and the poll that brings it
  // also has to close the question.
  Play(kPoll);
  EXPECT_EQ(SquadPlaces(), "Ann Zoe - -");
  EXPECT_FALSE(Find<PopupGuestsNotReadyView>());  // there is nobody left to wait for
}

TEST_F(SquadPageTest, LeavingTheOwnSquadDoesntDeclineAnotherInvitation) {
  Game zoe = Player("Zoe"), max = Player("Max");
  EnterMenu("Ann");
  Meet(max, "Max");
  GatherAndInvite();
  Invite(zoe);
  Play(kPoll);
  EXPECT_EQ(Notices(), "Zoe ");
  Press("btnBack");
  Press("btnGoOn");
  Play(kPoll);
  EXPECT_EQ(Notices(), "Zoe ");
  // Leaving the squad ends what Ann started, her invitation to Max, but not what Zoe sent to her.
  EXPECT_TRUE(IsInvited(zoe));
  EXPECT_TRUE(max.Result("checkInvitation").is_null());
}

TEST_F(SquadPageTest, LeavingBeforeTheAnswersWithdrawsAllInvitations) {
  Game zoe = Player("Zoe"), max = Player("Max");
  EnterMenu("Ann");
  Meet(zoe, "Zoe");
  GatherAndInvite();
  // No time passes from here until the page is switched off, so it closes before the answers to
  // this invitation and to the removal of Zoe have been handled.
  Own::Login().InvitePlayer(max.id, Rooms::Room()->name);
  auto& page = *Find<MatchLobbyController>();
  // Called directly instead of with Press, to keep the next line in the same moment.
  page.socketItems[0]->OnKickOutButtonClick();
  page.Owner().SetActive(false);
  Play(0.5f);
  for (Game* guest : {&zoe, &max}) EXPECT_TRUE(guest->Result("checkInvitation").is_null());
}

TEST_F(SquadPageTest, LeavingBeforeTheFirstAnswerWithdrawsAllInvitations) {
  Game zoe = Player("Zoe");
  EnterMenu("Ann");
  Press("btnBattle");
  Play(2);
  // Here the page has seen no answer about any invitation when it closes, and it must still
  // withdraw this one.
  Own::Login().InvitePlayer(zoe.id, Rooms::Room()->name);
  Find<MatchLobbyController>()->Owner().SetActive(false);
  Play(0.5f);
  EXPECT_TRUE(zoe.Result("checkInvitation").is_null());
}

TEST_F(SquadPageTest, FriendRequestsAppearInTheMenuAndExpireUnanswered) {
  Game zoe = Player("Zoe");
  Rooms::SetOthersCanCome(false);
  EnterMenu("Ann");
  Press("btnBattle");
  Play(5);
  ASSERT_TRUE(Find<kv_RoomMenu>());
  // Sent during the match. The notice has to wait until Ann is back in the menu.
  zoe.Result("requestFriend", {{"friendPlayFabId", OwnId()}});
  Play(kPoll);
  Rooms::Leave();
  Play(kPoll + 4);  // also during the loading screen
  EXPECT_EQ(Notices(), "Zoe ");
  Play(15);
  EXPECT_EQ(Notices(), "");
  // The notice has disappeared without an answer. That mustn't count as a refusal: Zoe can ask
  // again, and her own list shows the request as outgoing.
  zoe.Result("requestFriend", {{"friendPlayFabId", OwnId()}});
  EXPECT_THAT(JsonText(zoe.Ask("Friends", {{"withAvatars", true}}).result), testing::HasSubstr("outgoing"));
}

TEST_F(SquadPageTest, NewFriendsCanBeInvitedWhileThePageIsOpen) {
  Game zoe = Player("Zoe");
  EnterMenu("Ann");
  Meet(zoe, "Zoe");
  // Ann has asked, but Zoe hasn't agreed yet, so the list of friends offers nobody to invite.
  Own::Login().RequestFriend(zoe.id, false);
  Press("btnBattle");
  Play(2);
  EXPECT_FALSE(CanPress("btnInvite"));
  zoe.Result("acceptFriend", {{"friendPlayFabId", OwnId()}});
  // One poll to notice the new friend, and a little more for the list to show her.
  Play(kPoll + 1.5f);
  Press("btnInvite");
  Play(0.5f);
  EXPECT_EQ(SquadPlaces(), "Ann Zoe? - -");
  Press("squad_recent");
  Play(2.5f);
  EXPECT_FALSE(CanPress("btnInvite"));  // this list knows, too, that she has been invited
}

TEST_F(SquadPageTest, NextMatchOpensTheSquadPage) {
  EnterMenu("Ann");
  // Set before the scene loads, this makes the menu open the squad page for that match without any
  // press.
  MainSceneConnection::nextMatchId = 2;
  Scenes::Load("MainScene");
  Play(6);
  EXPECT_TRUE(CanPress("btnStart"));
  EXPECT_EQ(Find<MatchLobbyController>()->CurrentRoomSettings.matchId, 2);
}

TEST_F(SquadPageTest, AnInvitationDuringAMatchIsShownOnThisPage) {
  Game zoe = Player("Zoe");
  EnterMenu("Ann");
  Invite(zoe);
  // Fetches the invitation before the scene changes, so the game already knows of it when the page
  // opens.
  Own::Login().CheckInvitation([](const auto&) {});
  Play(0.1f);
  MainSceneConnection::nextMatchId = 2;
  Scenes::Load("MainScene");
  Play(6 + kPoll);
  // The page must show Ann's own squad; Zoe's invitation appears as a notice above it and isn't
  // accepted by itself.
  EXPECT_EQ(SquadPlaces(), "Ann - - -");
  EXPECT_EQ(Notices(), "Zoe ");
}

TEST_F(SquadPageTest, ACustomGameKeepsItsMapAndMode) {
  EnterMenu("Ann");
  Progress().CurrentLevel = 1;
  Press("btnOwnGame");
  EXPECT_FALSE(CanPress("btnStart"));
  Press("btnBack");
  Progress().CurrentLevel = 2;
  Press("btnOwnGame");
  Play(0.2f);
  // The second map in the list, which is why matchId 2 is expected below. No mode is pressed, so
  // TDM is the one offered first.
  Tap(*FindAll<MapItem>()[1]);
  Press("btnNext");
  Play(0.5f);
  Press("btnStart");
  Play(2);
  const auto& wish = Find<MatchLobbyController>()->CurrentRoomSettings;
  EXPECT_EQ(wish.matchId, 2);
  EXPECT_EQ(wish.gameMode, GameMode::TDM);
  EXPECT_TRUE(wish.ownGame);
  const RoomInfo& room = *Rooms::Room();
  // The room must have been created from these settings, not from those of an ordinary battle.
  EXPECT_EQ(room.name, wish.roomName);
  EXPECT_EQ(Property<std::string>(room.properties, "GameMode"), "TDM");
  EXPECT_TRUE(Property<bool>(room.properties, "RoomClosed"));  // strangers can't join
}

TEST_F(SquadPageTest, NoArrowIsShownAfterTheLastMap) {
  EnterMenu("Ann");
  Press("btnOwnGame");
  Play(0.2f);
  const ScrollArrows& arrows = *Find<ScrollArrows>();
  // Scrolls to the end and chooses the last map, so that the list opens there when the page is
  // entered again. There is nothing further to scroll to, and the arrow must know this without any
  // scrolling.
  arrows.scrollRect->SetHorizontalPosition(1);
  Tap(*FindAll<MapItem>().back());
  Press("btnBack");
  Press("btnOwnGame");
  Play(0.2f);
  EXPECT_FALSE(arrows.arrow2->Active());
}

TEST_F(SquadPageTest, ShowsTheModeOfTheMatch) {
  EnterMenu("Ann");
  // The first element spells out std::pair, because the type of the other two is deduced from it.
  for (const auto& [mode, title] : {std::pair(GameMode::GV, "hud_title_survival"),
                                    {GameMode::FFA, "mode_title_deathmatch"},
                                    {GameMode::TDM, "mode_title_team_deathmatch"}}) {
    Find<MainSceneConnection>()->OwnGame(1, mode);
    Play(2);
    EXPECT_EQ(Find<MatchLobbyController>()->View().gameModeText->LocalizationKey(), title);
    // Leaves the squad, so that the next mode starts from the menu again.
    Press("btnBack");
    Press("btnGoOn");
    Play(1);
  }
}

}
