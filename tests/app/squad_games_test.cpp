// Two whole games that play together, from the first invitation to the match.
#include "tests/app/squad_games.h"

#include "game/match/room_menu.h"
#include "game/menu/squad/lobby_popups.h"

namespace {

using SquadGamesTest = SquadGames;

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

// Bob sits on his own squad's page in another region.
TEST_F(SquadGamesTest, AnInvitationLeadsIntoTheHostsRegion) {
  if (isBob) Rooms::SetPreferredRegion(Region::us);
  EnterMenu();
  InviteBob();
  if (isBob) Press("btnReject");
  Play(1);
  EXPECT_EQ(SquadPlaces(), isAnn ? "Ann Bob? - -" : "");
  Play(kPoll);
  EXPECT_EQ(SquadPlaces(), isAnn ? "Ann - - -" : "");
  if (isBob) Press("btnBattle");
  if (isAnn) Press("btnInvite");
  Play(kPoll);
  if (isBob) {
    EXPECT_EQ(SquadPlaces(), "Bob - - -");
    Press("btnAccept");
    Press("btnGoOn");
  }
  Play(10);
  EXPECT_EQ(SquadPlaces(), "Ann Bob - -");
  EXPECT_EQ(Rooms::Players().size(), 2u);
}

}
