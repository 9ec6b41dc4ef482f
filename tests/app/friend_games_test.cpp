// Two whole games that look at their friends' pages.
#include "game/menu/friends/friends.h"
#include "tests/app/squad_games.h"

namespace {

class FriendGamesTest : public SquadGames {
 protected:
  static std::string Friends() {  // how many are online, of how many
    return FindByName("friends_accepted")->FindChild("Label")->Get<Text>()->text;
  }
};

TEST_F(FriendGamesTest, WhatTheOtherDoesIsSeenAndAnAcceptedRequestIsNotTakenBack) {
  EnterMenu();
  const auto ask = [](const auto& bob) { Own::Login().RequestFriend(bob->PlayFabId, false); };
  if (isAnn) Own::Login().GetAnotherAccountInfo("Bob", {}, ask);
  Play(1);
  Find<MenuPages>()->Open<FriendsController>();
  Play(1);
  Press(isAnn ? "friends_outgoing" : "friends_requests");
  Play(0.5f);
  if (isBob) Press("btnAccept");
  Play(0.5f);
  if (isAnn) Press("btnTakeBack");  // she doesn't know it yet
  Play(1);
  EXPECT_EQ(Friends(), "Friends (1/1)");

  for (const char* button : {"friends_accepted", "btnDelete", "btnConfirm"}) {
    if (isAnn) Press(button);
    Play(0.5f);
  }
  Play(11);
  EXPECT_EQ(Friends(), "Friends (0/0)");
}

}
