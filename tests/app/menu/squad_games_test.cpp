// Two complete games that play together, from the first invitation to the match.
#include "tests/app/menu/squad_games.h"

#include "engine/scene/application.h"
#include "game/account/connection_popups.h"
#include "game/account/playfab_manager.h"
#include "game/match/rules/room_menu.h"
#include "game/menu/parts/player_profile.h"
#include "game/menu/squad/lobby_popups.h"
#include "game/menu/welcome/boxes_left.h"
#include "game/menu/welcome/level_up.h"

namespace {

// Both games run the same test body. The isAnn and isBob guards decide who acts, and a check
// without a guard must hold in both games. Play stays outside the guards, so both scripts cover
// the same stretches of play.
class SquadGamesTest : public SquadGames {
 protected:
  void GatherBoth() {
    EnterMenu();
    InviteBob();
    if (isBob) Press("btnAccept");
    Play(4);
    // A failed ASSERT leaves only this helper, so the calling test still goes on to its next line.
    ASSERT_EQ(SquadPlaces(), "Ann Bob - -");
  }
  // Through the profile that opens from the other player's place in the squad.
  void BlockTheOther(bool isMyTurn) {
    // Only the player whose turn it is presses, but both games play the half second, which keeps
    // them in step.
    const auto press = [&](const char* name) {
      if (isMyTurn) Press(name);
      Play(0.5f);
    };
    // The page is dereferenced in both games, so both must still be on the squad page here.
    const auto& page = *Find<MatchLobbyController>();
    // Bob sits in the first of Ann's sockets, while Bob's page shows Ann in a separate inviter
    // item.
    if (isMyTurn) (isAnn ? page.socketItems[0] : page.inviterItem)->OnMoreOptionsClick();
    Play(1);
    press("BlockFriendButton");
    press("btnConfirm");
    Play(0.5f);
    if (isMyTurn) Find<PopupPlayerProfileView>()->Close();
    Play(1);
  }
  // Ann keeps her room and her place. Bob ends with no squad page, no room and a popup that tells
  // him why.
  void ExpectThatBobHasLeft() {
    EXPECT_EQ(SquadPlaces(), isAnn ? "Ann - - -" : "");
    EXPECT_EQ(Rooms::InRoom(), isAnn);
    EXPECT_EQ(Find<PopupMatchCanceledView>() != nullptr, isBob);
  }
  // Bob first declines an ordinary invitation, which frees his place on Ann's page for a second
  // one. His line is slowed only after that, so that the second invitation arrives while his own
  // room is still being made.
  void InviteBobWhileHisRoomIsMade() {
    EnterMenu();
    InviteBob();
    if (isBob) Press("btnReject");
    Play(kPoll);
    WorsenBobsLine(2, 0);
    if (isBob) Press("btnBattle");
    Play(0.2f);
    if (isAnn) Press("btnInvite");
    Play(0.2f);
    // Asking directly, rather than waiting for kPoll, keeps the whole sequence short: 0.2 + 0.2 +
    // 0.7 = 1.1 after "btnBattle".
    const auto see = [](const auto&) { PlayFabManager::Instance()->OnInvitationReceivedEvent.Raise(); };
    if (isBob) Own::Login().CheckInvitation(see);
    Play(0.7f);  // the new notice ignores double clicks
  }
};

TEST_F(SquadGamesTest, GuestsPlayTheSameMatch) {
  GatherBoth();
  EXPECT_EQ(Rooms::Players().size(), 2u);
  EXPECT_EQ(CanPress("btnStart"), isAnn);
  if (isAnn) Press("btnStart");
  Play(8);
  EXPECT_TRUE(Find<kv_RoomMenu>());
  EXPECT_EQ(Rooms::Players().size(), 2u);
  // Each game remembers its own match id, but only Ann writes hers to the room. In Bob's game the
  // last check therefore compares Ann's id with his.
  const int next = MainSceneConnection::currentMatchId;
  if (isAnn) Rooms::SetRoomProperties({{"Next", next}});
  Play(0.1f);
  EXPECT_EQ(Property<int>(Rooms::Room()->properties, "Next"), next)
      << "\"Next match\" must look for the same kind of match in both games";
}

TEST_F(SquadGamesTest, MinimisingTheGameDoesntEndTheSquadOrCancelTheMatch) {
  GatherBoth();
  const auto minimiseBoth = [this] {  // to look something up in another program
    Application::SetPaused(true);
    Play(2);
    Application::SetPaused(false);
    Play(2);
  };
  minimiseBoth();
  EXPECT_EQ(SquadPlaces(), "Ann Bob - -");
  if (isAnn) Press("btnStart");
  // The first pause hits a waiting squad. This short wait puts the second one between the press on
  // "btnStart" and the match.
  Play(0.5f);
  minimiseBoth();
  Play(4);
  EXPECT_TRUE(Find<kv_RoomMenu>());
  EXPECT_EQ(Rooms::Players().size(), 2u);
}

TEST_F(SquadGamesTest, MinimisingTheGameWhileAcceptingAnInvitationDoesntCancelIt) {
  EnterMenu();
  InviteBob();
  if (isBob) Press("btnAccept");
  // No frame is played between the press and the pause, so Bob's joining is still under way when
  // the game stops.
  Application::SetPaused(true);
  Play(0.05f);
  Application::SetPaused(false);
  Play(5);
  EXPECT_EQ(SquadPlaces(), "Ann Bob - -");
}

// After a quick match, "Next match" looks for another quick one: with anyone, on any map.
TEST_F(SquadGamesTest, FormerGuestsFindTheSameMatchesAsTheirHost) {
  GatherBoth();
  if (isAnn) Press("btnStart");
  Play(8);
  ASSERT_TRUE(Find<kv_RoomMenu>());
  // Set before leaving the room, so that the value is there when the menu loads again. Both games
  // do this, and the former guest must also end up with a page where "btnStart" works.
  MainSceneConnection::nextMatchId = 1;  // as "Next match" does
  Rooms::Leave();
  Play(12);
  ASSERT_TRUE(CanPress("btnStart"));
  EXPECT_FALSE(Find<MatchLobbyController>()->CurrentRoomSettings.ownGame);
}

TEST_F(SquadGamesTest, AnInvitationDoesntBlockTheButtonsBelowIt) {
  EnterMenu();
  // Opened before the invitation arrives, so this popup lies below it. Bob must be able to close
  // it without losing the invitation.
  if (isBob) ShowPopup<PopupNewExperienceLevelView>();
  InviteBob();
  EXPECT_EQ(CanPress("btnAccept"), isBob);
  if (isBob) Press("btnClose");
  Play(0.6f);
  EXPECT_EQ(CanPress("btnAccept"), isBob);
}

TEST_F(SquadGamesTest, RepeatedInvitationsShowThatTheStrangerIsBusy) {
  EnterMenu();
  InviteBob();
  // Each round withdraws the invitation and sends it again. "Bob?" marks an invitation that waits
  // for an answer. After eight rounds the place shows "Bob!" instead, and one poll later it is
  // empty.
  for (int i = 0; i < 8; ++i) {
    EXPECT_EQ(SquadPlaces(), isAnn ? "Ann Bob? - -" : "");
    for (const char* button : {"btnKickOut", "btnInvite"}) {
      if (isAnn) Press(button);
      Play(0.5f);
    }
  }
  EXPECT_EQ(SquadPlaces(), isAnn ? "Ann Bob! - -" : "");
  Play(kPoll);
  EXPECT_EQ(SquadPlaces(), isAnn ? "Ann - - -" : "");
  EXPECT_FALSE(CanPress("btnAccept"));
}

TEST_F(SquadGamesTest, AGuestsUnopenedBoxesReappearAfterTheSquad) {
  EnterMenu();
  // Gives Bob unopened boxes before he joins. Their popup must stay away while he is in the squad
  // and appear only once he is back in the menu.
  if (isBob) Own::Store().MatchEnded(9, 1, 1, true, 15);
  InviteBob();
  if (isBob) Press("btnAccept");
  Play(4);
  EXPECT_FALSE(Find<PopupBoxesLeftView>());
  for (const char* button : {"btnBack", "btnGoOn"}) {
    if (isBob) Press(button);
    Play(2);
  }
  EXPECT_EQ(Find<PopupBoxesLeftView>() != nullptr, isBob);
}

TEST_F(SquadGamesTest, GuestsAreToldThatTheHostHasLeft) {
  GatherBoth();
  if (isAnn) Press("btnBack");
  if (isAnn) Press("btnGoOn");
  Play(3);
  EXPECT_TRUE(FindByName("btnBattle"));
  EXPECT_FALSE(Rooms::InRoom());
  EXPECT_EQ(Find<PopupMatchCanceledView>() != nullptr, isBob);
}

// The backend still lists Ann's squad.
TEST_F(SquadGamesTest, GuestsAreToldEvenIfTheHostLeavesBeforeTheirNameHasLoaded) {
  EnterMenu();
  InviteBob();
  if (isBob) Press("btnAccept");
  // Long enough for Bob to begin joining, but too short for Ann's name to load. A longer wait
  // would test the same case as the tests that use GatherBoth.
  Play(0.15f);
  if (isAnn) Rooms::Disconnect();
  Play(12);
  EXPECT_EQ(Find<PopupMatchCanceledView>() != nullptr, isBob);
}

TEST_F(SquadGamesTest, AcceptingJoinsTheHostNamedInTheInvitation) {
  EnterMenu();
  InviteBob();
  if (isAnn) {
    // InviteBob has just added Bob to the recent players, so the last entry holds his id.
    const Json bob = Progress().RecentPlayers.back().PlayFabId;
    // Zoe's invitation reaches the backend while Bob still looks at Ann's. Nobody creates "Zoe's
    // room", so Bob can only arrive beside Ann if his game uses the invitation on the screen and
    // not the latest one.
    AskAs("Zoe", "invitePlayer", {{"playFabId", bob}, {"room", "Zoe's room"}, {"region", "eu"}});
  }
  Play(0.1f);
  if (isBob) Press("btnAccept");
  Play(4);
  EXPECT_EQ(SquadPlaces(), "Ann Bob - -");
  EXPECT_EQ(Rooms::Players().size(), 2u);
}

TEST_F(SquadGamesTest, OnlyInvitedPlayersCanEnterTheSquadsRoom) {
  EnterMenu();
  InviteBob();
  if (isBob) Press("btnReject");
  Play(kPoll);
  if (isBob) {
    // The room is listed and Bob knows its name, yet joining it directly must fail because he has
    // declined.
    ASSERT_EQ(Rooms::List().size(), 1u);
    Rooms::Join(Rooms::List()[0].name);
  }
  Play(1);
  EXPECT_EQ(Rooms::InRoom(), isAnn);
  EXPECT_EQ(SquadPlaces(), isAnn ? "Ann - - -" : "");

  if (isAnn) Press("btnInvite");
  // Bob claims Ann's name before he joins. The last check still expects the others to see "Bob".
  if (isBob) Rooms::SetNickname("Ann");
  Play(kPoll);
  if (isBob) Press("btnAccept");
  Play(4);
  ASSERT_EQ(Rooms::Players().size(), 2u);
  EXPECT_EQ(Rooms::Players()[1]->nickname, "Bob");
}

TEST_F(SquadGamesTest, PlayersInTrainingCanJoinOnceItHasEnded) {
  EnterMenu();
  if (isBob) EndTraining(false);
  InviteBob();
  EXPECT_FALSE(CanPress("btnAccept"));
  EXPECT_EQ(SquadPlaces(), isAnn ? "Ann Bob! - -" : "");
  // Ann presses nothing here: the invitation she has already sent changes from "Bob!" to "Bob?"
  // once Bob's training is over.
  if (isBob) EndTraining(true);
  Play(kPoll);
  EXPECT_EQ(SquadPlaces(), isAnn ? "Ann Bob? - -" : "");
  if (isBob) Press("btnAccept");
  Play(4);
  EXPECT_EQ(SquadPlaces(), "Ann Bob - -");
}

TEST_F(SquadGamesTest, OneLostAnswerDoesntCountAsALostConnection) {
  EnterMenu();
  Press(isAnn ? "btnBattle" : "btnFriends");
  Play(8);
  // The gap is kept short on purpose. AcceptingWithoutAnAnswerOnlyReportsTheConnection shows that
  // a long one does bring up the popup.
  Http::AllowOutside(false);
  Play(4);  // both pages ask for new friends in the meantime
  Http::AllowOutside(true);
  EXPECT_FALSE(Find<PopupLostConnectionView>());
}

TEST_F(SquadGamesTest, OneLostAnswerDoesntEndTheSquad) {
  GatherBoth();
  Http::AllowOutside(false);
  Play(kPoll);  // the page asks for new friends, too
  Http::AllowOutside(true);
  EXPECT_FALSE(Find<PopupLostConnectionView>());
  EXPECT_EQ(SquadPlaces(), "Ann Bob - -");
}

TEST_F(SquadGamesTest, AnUnansweredInvitationDoesntEndTheSquad) {
  GatherBoth();
  // Only HTTP is cut. The rooms connection doesn't depend on this switch, so both players stay in
  // the room while Ann's request goes unanswered.
  if (isAnn) Http::AllowOutside(false);
  if (isAnn) Own::Login().InvitePlayer("Zoe", Rooms::Room()->name);
  Play(32);
  Http::AllowOutside(true);
  // A friends list that arrives after the gap must not clear the squad either.
  if (isAnn) Own::Login().GetFriendsList({}, {}, false);
  Play(1.5f);
  EXPECT_EQ(SquadPlaces(), "Ann Bob - -");
}

TEST_F(SquadGamesTest, NobodyWaitsForAHostWhoseGameHasEnded) {
  GatherBoth();
  if (isAnn) Rooms::Disconnect();  // the backend still lists her squad
  Play(4);
  if (isBob) {
    EXPECT_TRUE(FindByName("btnBattle"));
    EXPECT_TRUE(Find<PopupMatchCanceledView>());
  }
}

TEST_F(SquadGamesTest, NobodyWaitsForAHostWhoseGameEndsRightAfterTheStart) {
  GatherBoth();
  if (isAnn) Press("btnStart");
  // Lets the start get under way before Ann drops out, unlike the test above, where the squad is
  // still waiting.
  Play(1);
  if (isAnn) Rooms::Disconnect();
  Play(4);
  // Ann has cut her own connection, so only Bob's game is checked.
  if (isBob) {
    EXPECT_TRUE(FindByName("btnBattle"));
    EXPECT_TRUE(Find<PopupMatchCanceledView>());
  }
}

TEST_F(SquadGamesTest, AcceptingTooLateReturnsToTheMenuWithAMessage) {
  EnterMenu();
  InviteBob();
  if (isAnn) Rooms::Disconnect();  // the backend still lists her squad
  Play(0.5f);
  if (isBob) Press("btnAccept");
  Play(12);
  if (isBob) {
    EXPECT_TRUE(FindByName("btnBattle"));
    EXPECT_TRUE(Find<PopupMatchCanceledView>());
  }
}

TEST_F(SquadGamesTest, AcceptingAWithdrawnInvitationShowsAMessage) {
  EnterMenu();
  InviteBob();
  if (isAnn) Press("btnKickOut");
  // Too short for Bob's game to notice the withdrawal, so he can still press "btnAccept" on an
  // invitation that is no longer valid.
  Play(0.2f);
  if (isBob) Press("btnAccept");
  Play(1);
  EXPECT_EQ(Find<PopupMatchCanceledView>() != nullptr, isBob);
}

TEST_F(SquadGamesTest, AcceptingWithoutAnAnswerOnlyReportsTheConnection) {
  EnterMenu();
  InviteBob();
  if (isBob) Http::AllowOutside(false);
  if (isBob) Press("btnAccept");
  Play(40);
  EXPECT_EQ(Find<PopupLostConnectionView>() != nullptr, isBob);
  // The missing answer must not also be taken for a cancelled match, which would show Bob two
  // messages for one cause.
  EXPECT_FALSE(Find<PopupMatchCanceledView>());
}

TEST_F(SquadGamesTest, AcceptingWhileReconnectingJoinsTheHostAfterwards) {
  EnterMenu();
  if (isBob) Rooms::Disconnect();
  // Puts Bob's game into the state of a lost connection by hand. The invitation must still be
  // shown, and accepting it must wait until he is connected again.
  if (isBob) Find<MainSceneConnection>()->ShowPopupLostConnection();
  InviteBob();
  if (isBob) Press("btnAccept");
  Play(6);
  EXPECT_EQ(SquadPlaces(), "Ann Bob - -");
  EXPECT_EQ(Rooms::Players().size(), 2u);
}

TEST_F(SquadGamesTest, AGuestWhoseGameHasEndedLosesTheirPlace) {
  GatherBoth();
  // Without HTTP Bob's game can't report that he has left, so Ann must learn it from the room
  // itself.
  if (isBob) Http::AllowOutside(false);  // the backend still lists Bob as ready
  if (isBob) Rooms::Disconnect();
  Play(3);
  if (isAnn) {
    EXPECT_EQ(SquadPlaces(), "Ann - - -");
  }
}

TEST_F(SquadGamesTest, AGuestWhoHasLeftDoesntBlockTheHostsNextInvitation) {
  GatherBoth();
  if (isBob) Rooms::Disconnect();
  Play(0.2f);
  if (isAnn) Press("btnBack");
  if (isAnn) Press("btnGoOn");
  Play(0.3f);
  // Runs in Ann's process, so OwnId() is Ann's and Zoe invites her. The invitation must reach Ann
  // although her last guest left without a goodbye.
  if (isAnn) AskAs("Zoe", "invitePlayer", {{"playFabId", OwnId()}, {"room", "Zoe's"}, {"region", "eu"}});
  Play(kPoll);
  EXPECT_EQ(CanPress("btnAccept"), isAnn);
}

TEST_F(SquadGamesTest, RemovedGuestsLeaveImmediatelyAndCanReturn) {
  GatherBoth();
  if (isAnn) Press("btnKickOut");
  Play(1);
  EXPECT_EQ(SquadPlaces(), isAnn ? "Ann - - -" : "");
  EXPECT_EQ(Rooms::InRoom(), isAnn);
  EXPECT_EQ(Find<PopupMatchCanceledView>() != nullptr, isBob);
  // Bob closes the message about his removal first, then waits for the new invitation.
  if (isBob) Press("btnOk");
  if (isAnn) Press("btnInvite");
  Play(kPoll);
  if (isBob) Press("btnAccept");
  Play(4);
  EXPECT_EQ(SquadPlaces(), "Ann Bob - -");

  // The second half covers the other way out: this time Bob leaves by himself, and his place must
  // empty without a poll.
  if (isBob) Press("btnBack");
  if (isBob) Press("btnGoOn");
  Play(2);
  EXPECT_EQ(SquadPlaces(), isAnn ? "Ann - - -" : "");
}

TEST_F(SquadGamesTest, GuestsLeaveImmediatelyIfTheHostBlocksThem) {
  GatherBoth();
  // The argument is true only in Ann's game, so she does the blocking. The next test passes isBob
  // for the opposite case.
  BlockTheOther(isAnn);
  ExpectThatBobHasLeft();
  if (isAnn) Press("btnStart");  // without him
  Play(8);
  EXPECT_EQ(Find<kv_RoomMenu>() != nullptr, isAnn);
}

TEST_F(SquadGamesTest, GuestsLeaveImmediatelyIfTheyBlockTheHost) {
  GatherBoth();
  BlockTheOther(isBob);
  ExpectThatBobHasLeft();
}

TEST_F(SquadGamesTest, AfterMutualInvitationsOneCanDeclineAndTheOtherJoin) {
  EnterMenu();
  const auto met = [](const auto& ann) { Progress().RecentPlayers.push_back({"Ann", ann->PlayFabId}); };
  // InviteBob makes Bob known to Ann. Bob needs the same entry for Ann, or "squad_recent" would
  // not offer her to him.
  if (isBob) Own::Login().GetAnotherAccountInfo("Ann", {}, met);
  Play(1);
  InviteBob();
  if (isBob) Press("btnReject");
  Play(1);
  if (isBob) Press("btnBattle");
  Play(3);
  if (isBob) Press("squad_recent");
  Play(3);
  // Not guarded: each player invites the other from their own squad page.
  Press("btnInvite");
  Play(kPoll);
  EXPECT_TRUE(CanPress("btnAccept"));
  if (isBob) Press("btnReject");
  Play(kPoll);
  // Bob has declined, so Ann is alone again, while his own invitation to her is still open. From
  // here on Bob is the host and Ann the guest.
  EXPECT_EQ(SquadPlaces(), isAnn ? "Ann - - -" : "Bob Ann? - -");
  if (isAnn) Press("btnAccept");
  Play(6);
  EXPECT_EQ(SquadPlaces(), "Bob Ann - -");
  if (isBob) Press("btnStart");
  Play(8);
  EXPECT_TRUE(Find<kv_RoomMenu>());
  EXPECT_EQ(Rooms::Players().size(), 2u);
  PlayFabLogin::MaybeInvitation squad;
  Own::Login().CheckInvitation([&squad](const auto& seen) { squad = seen; });
  // The callback writes to the local variable above, so its answer has to arrive before the test
  // reads it and ends.
  Play(1);
  EXPECT_FALSE(squad);  // the first to return can accept another invitation
}

TEST_F(SquadGamesTest, DecliningAndPressingBattleStartsANewSquad) {
  EnterMenu();
  InviteBob();
  // With HTTP off and no frame between the presses, the backend can't have confirmed the refusal
  // when Bob opens his own page.
  if (isBob) Http::AllowOutside(false);
  if (isBob) Press("btnReject");
  if (isBob) Press("btnBattle");
  Http::AllowOutside(true);
  Play(4);
  EXPECT_TRUE(CanPress("btnStart"));  // and Bob isn't Ann's guest
  // Compares only the first name, since Ann's page may still show Bob in another place.
  EXPECT_EQ(SquadPlaces().substr(0, 3), isAnn ? "Ann" : "Bob");
}

TEST_F(SquadGamesTest, LeavingAndPressingBattleStartsANewSquad) {
  GatherBoth();
  // The backend doesn't hear that Bob has left during the three presses, 3 x 0.5 = 1.5 of play.
  // His new page must not put him back into Ann's squad.
  if (isBob) Http::AllowOutside(false);
  for (const char* button : {"btnBack", "btnGoOn", "btnBattle"}) {
    if (isBob) Press(button);
    Play(0.5f);
  }
  Http::AllowOutside(true);
  Play(2);
  EXPECT_TRUE(CanPress("btnStart"));
  EXPECT_EQ(SquadPlaces(), isAnn ? "Ann - - -" : "Bob - - -");
}

TEST_F(SquadGamesTest, LeavingAsTheMatchBeginsKeepsTheGuestInTheMenu) {
  GatherBoth();
  WorsenBobsLine(0.5f, 0);
  if (isAnn) Press("btnStart");
  // Together with the slower line, this places Bob's departure in the middle of the start. Ann
  // goes on to the match, so only Bob has "btnBattle" afterwards.
  Play(2.2f);
  if (isBob) Press("btnBack");
  if (isBob) Press("btnGoOn");
  Play(1);
  EXPECT_EQ(CanPress("btnBattle"), isBob);
}

TEST_F(SquadGamesTest, StartingBeforeTheRoomExistsWaitsForIt) {
  EnterMenu();
  WorsenBobsLine(2, 0);
  if (isBob) Press("btnBattle");
  Play(0.7f);  // "Start" ignores double clicks
  if (isBob) Press("btnStart");
  Play(0.1f);
  // Bob's press is kept, not dropped: the popup shows that he waits, and the match follows without
  // another press.
  EXPECT_EQ(Find<PopupPending>() != nullptr, isBob);
  Play(25);
  EXPECT_EQ(Find<kv_RoomMenu>() != nullptr, isBob);
}

TEST_F(SquadGamesTest, LeavingBeforeTheRoomExistsReturnsToTheMenu) {
  EnterMenu();
  WorsenBobsLine(2, 0);
  if (isBob) Press("btnBattle");
  Play(0.5f);
  if (isBob) Press("btnBack");
  if (isBob) Press("btnGoOn");
  // Leaves time for the late room to appear. It must not pull Bob out of the menu.
  Play(8);
  EXPECT_TRUE(CanPress("btnBattle"));
}

TEST_F(SquadGamesTest, AcceptingBeforeTheOwnRoomExistsJoinsTheHost) {
  InviteBobWhileHisRoomIsMade();
  // Bob now has a start waiting for his room. Accepting must replace it, or he would enter a match
  // of his own once the room exists.
  if (isBob) Press("btnStart");  // Bob waits for his room
  Play(0.1f);
  if (isBob) Press("btnAccept");
  Play(25);
  EXPECT_EQ(SquadPlaces(), "Ann Bob - -");
  EXPECT_EQ(Rooms::Players().size(), 2u);
}

TEST_F(SquadGamesTest, AcceptingWhileStartingAMatchJoinsTheHost) {
  EnterMenu();
  if (isBob) Press("btnBattle");
  InviteBob();
  WorsenBobsLine(0.5f, 0);
  if (isBob) Press("btnStart");
  Play(0.1f);
  // Holds back the answer to "btnAccept", so that the answer to "btnStart" comes first and the
  // game must not follow it into a match.
  if (isBob) Http::AllowOutside(false);
  if (isBob) Press("btnAccept");
  Play(2);  // the rooms service answers before the backend
  Http::AllowOutside(true);
  Play(20);
  EXPECT_EQ(SquadPlaces(), "Ann Bob - -");
}

TEST_F(SquadGamesTest, AcceptingBlocksStartingAnotherMatchUntilTheAnswer) {
  InviteBobWhileHisRoomIsMade();
  if (isBob) Http::AllowOutside(false);
  if (isBob) Press("btnAccept");
  Play(8);
  // Makes sure the next check means something: with his room ready, Bob could start if the
  // unanswered acceptance didn't prevent it.
  EXPECT_TRUE(Rooms::InRoom()) << "Bob's own room must exist by now";
  // Ann is left out because she is a host and may start.
  EXPECT_FALSE(isBob && CanPress("btnStart"));
  Http::AllowOutside(true);
  Play(20);
  EXPECT_EQ(SquadPlaces(), "Ann Bob - -");
}

// Ann has a room, but never starts the match.
class IdleHostTest : public SquadGames {
 protected:
  // Both games may call this, but only Ann's creates the room. Entries in "more" become room
  // properties without being added to the lobby keys.
  void OpenAnnsRoom(const Properties& more = {}) {
    RoomOptions options{8, {{"LevelName", std::string("Kestrun")}, {"GameMode", std::string("FFA")}}, {}};
    options.lobbyKeys = {"LevelName", "GameMode"};
    for (const auto& [key, value] : more) options.properties.Set(key, value);
    if (!isAnn) return;
    Find<MainSceneConnection>()->Owner().SetActive(false);  // it would start the match
    Rooms::Create("PellinorRoom 1_1", options);
  }
  // Stops shortly after Bob's start, while he may still be joining, so that a test can interfere.
  // FollowAnn waits until both are in the room.
  void FindAnn() {
    EnterMenu();
    OpenAnnsRoom();
    Play(1);
    if (isBob) Press("btnBattle");
    Play(2);
    if (isBob) Press("btnStart");
    Play(1);
  }
  void FollowAnn() {
    FindAnn();
    Play(3);
    ASSERT_EQ(Rooms::Players().size(), 2u);
  }
};

TEST_F(IdleHostTest, APlayerWhoseRoomHasGoneFindsAnotherMatch) {
  FindAnn();
  // Ann's room disappears while Bob is on his way to it, so he has to look for another.
  if (isAnn) Rooms::Leave();
  Play(8);
  EXPECT_EQ(Find<kv_RoomMenu>() != nullptr, isBob);
}

TEST_F(IdleHostTest, TheRemainingPlayerStartsTheMatch) {
  FollowAnn();
  if (isAnn) Rooms::Disconnect();
  Play(2);
  EXPECT_EQ(Find<kv_RoomMenu>() != nullptr, isBob);
}

TEST_F(IdleHostTest, APlayerLeavesAHostWhoNeverStarts) {
  FollowAnn();
  Play(20);
  EXPECT_EQ(Find<kv_RoomMenu>() != nullptr, isBob);
  // Holds in both games: Bob now plays in a room of his own, and Ann is left alone in hers.
  EXPECT_EQ(Rooms::Players().size(), 1u);
}

// Bob has won his first match, but the game hasn't asked him yet whether he wants to end the training. So he
// joins without a squad.
TEST_F(IdleHostTest, TheRemainingPlayerStartsTheMatchInASquadsRoom) {
  EnterMenu();
  if (isBob) Own::Store().MatchEnded(9, 1, 1, true, 15);
  Play(0.1f);
  if (isBob) EndTraining(false);
  Play(0.1f);
  // Loads Bob's state again after the changes above, before he looks for a match.
  if (isBob) Own::Store().GetCombinedInfo();
  Play(0.5f);
  // This property is the difference from the plain test of the remaining player.
  OpenAnnsRoom({{"MatchLobby", true}});
  Play(1);
  // Popups that these changes may have opened would cover "btnBattle".
  if (isBob) PopupManager::Instance()->CloseAllPopups();
  if (isBob) Press("btnBattle");
  Play(4);
  ASSERT_EQ(Rooms::Players().size(), 2u);
  if (isAnn) Rooms::Disconnect();
  Play(4);
  EXPECT_EQ(Find<kv_RoomMenu>() != nullptr, isBob);
}

// Bob is on his own squad page, in another region.
TEST_F(SquadGamesTest, AcceptingSwitchesToTheHostsRegion) {
  // Set before the menu opens, so that Bob's game connects to this region from the start.
  if (isBob) Rooms::SetPreferredRegion(Region::us);
  EnterMenu();
  InviteBob();
  if (isBob) Press("btnReject");
  Play(1);
  // Ann learns of the refusal only when her page polls again. Until then Bob's place is taken, so
  // she invites him again after the wait.
  EXPECT_EQ(SquadPlaces(), isAnn ? "Ann Bob? - -" : "");
  Play(kPoll);
  EXPECT_EQ(SquadPlaces(), isAnn ? "Ann - - -" : "");
  if (isBob) Press("btnBattle");
  if (isAnn) Press("btnInvite");
  Play(kPoll);
  if (isBob) {
    EXPECT_EQ(SquadPlaces(), "Bob - - -");
    Press("btnAccept");
    // Here accepting takes a second press, unlike in the tests where both players share a region.
    Press("btnGoOn");
  }
  Play(10);
  EXPECT_EQ(SquadPlaces(), "Ann Bob - -");
  EXPECT_EQ(Rooms::Players().size(), 2u);
}

}
