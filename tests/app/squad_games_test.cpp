// Two whole games that play together, from the first invitation to the match.
#include "tests/app/squad_games.h"

#include "game/match/room_menu.h"
#include "game/menu/squad/lobby_popups.h"

namespace {

using SquadGamesTest = SquadGames;

// Both games run the same lines. isAnn and isBob decide which of them acts, and an expectation
// that names neither must hold in both.
TEST_F(SquadGamesTest, WhoAcceptsPlaysTheSameMatch) {
  EnterMenu();
  InviteBob();
  if (isBob) Press("btnAccept");
  Play(4);
  EXPECT_EQ(Rooms::Players().size(), 2u);
  EXPECT_EQ(SquadPlaces(), "Ann Bob - -");
  EXPECT_EQ(CanPress("btnStart"), isAnn);
  if (isAnn) Press("btnStart");
  Play(8);
  EXPECT_TRUE(Find<kv_RoomMenu>());
  EXPECT_EQ(Rooms::Players().size(), 2u);
}

TEST_F(SquadGamesTest, AGuestIsToldThatHisHostHasGone) {
  EnterMenu();
  InviteBob();
  if (isBob) Press("btnAccept");
  Play(4);
  ASSERT_EQ(SquadPlaces(), "Ann Bob - -");
  if (isAnn) Press("btnBack");
  if (isAnn) Press("btnGoOn");
  Play(2 * kPoll);
  EXPECT_TRUE(FindByName("btnBattle"));
  EXPECT_FALSE(Rooms::InRoom());
  EXPECT_EQ(Find<PopupMatchCanceledView>() != nullptr, isBob);
}

TEST_F(SquadGamesTest, AcceptingLeadsToWhoeverStandsOnTheNotice) {
  EnterMenu();
  InviteBob();
  if (isAnn) {
    const Json bob = Progress().RecentPlayers.back().PlayFabId;
    AskAs("Zoe", "invitePlayer", {{"playFabId", bob}, {"room", "Zoe's room"}, {"region", "eu"}});
  }
  // Much shorter than kPoll, so Bob accepts before he has asked for invitations again and his
  // notice still shows Ann's. Zoe's newer one mustn't redirect him.
  Play(0.1f);
  if (isBob) Press("btnAccept");
  Play(4);
  EXPECT_EQ(SquadPlaces(), "Ann Bob - -");
  EXPECT_EQ(Rooms::Players().size(), 2u);
}

TEST_F(SquadGamesTest, OnlyWhoIsInvitedComesIntoTheSquadsRoomAndUnderHisOwnName) {
  EnterMenu();
  InviteBob();
  if (isBob) Press("btnReject");
  Play(kPoll);
  if (isBob) {
    ASSERT_EQ(Rooms::List().size(), 1u);
    // Bob finds the room in the list and tries to enter after he has refused. A second later he
    // must be outside, with Ann's squad unchanged.
    Rooms::Join(Rooms::List()[0].name);
  }
  Play(1);
  EXPECT_EQ(Rooms::InRoom(), isAnn);
  EXPECT_EQ(SquadPlaces(), isAnn ? "Ann - - -" : "");

  if (isAnn) Press("btnInvite");
  // Bob takes Ann's nickname before he accepts, but the room must still call him Bob.
  if (isBob) Rooms::SetNickname("Ann");
  Play(kPoll);
  if (isBob) Press("btnAccept");
  Play(4);
  ASSERT_EQ(Rooms::Players().size(), 2u);
  EXPECT_EQ(Rooms::Players()[1]->nickname, "Bob");
}

// Bob sits on his own squad's page in another region.
TEST_F(SquadGamesTest, AnInvitationLeadsIntoTheHostsRegion) {
  if (isBob) Rooms::SetPreferredRegion(Region::us);
  EnterMenu();
  InviteBob();
  if (isBob) Press("btnReject");
  Play(1);
  // A refusal isn't known to Ann at once: after a second Bob still has his question mark, and only
  // after another kPoll is his place free.
  EXPECT_EQ(SquadPlaces(), isAnn ? "Ann Bob? - -" : "");
  Play(kPoll);
  EXPECT_EQ(SquadPlaces(), isAnn ? "Ann - - -" : "");
  if (isBob) Press("btnBattle");
  if (isAnn) Press("btnInvite");
  Play(kPoll);
  if (isBob) {
    EXPECT_EQ(SquadPlaces(), "Bob - - -");
    Press("btnAccept");
    // Bob accepts from within his own squad, which takes a second press before he moves to Ann's
    // region.
    Press("btnGoOn");
  }
  Play(10);
  EXPECT_EQ(SquadPlaces(), "Ann Bob - -");
  EXPECT_EQ(Rooms::Players().size(), 2u);
}

}
