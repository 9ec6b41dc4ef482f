// Accounts, friends, squads and boards.
#include "tests/support/shop.h"

#include "game/backend/account/player_settings_data.h"

namespace {

// Lets several players act on one server and looks at the outcome from each one's side.
// Friendships are read through TagsOf, which turns a player's entry for another into a short text
// that can be compared.
class PlayersTest : public BackendTest {
 protected:
  // Shows how game sees other, so swapping the two can give another result. Each tag is followed
  // by a space, an entry without tags counts as a friend, and a player who isn't in the list gives
  // "none".
  std::string TagsOf(Game& game, const Game& other) {
    for (const auto& entry :
         game.Ask("Friends", {{"withAvatars", true}}).result.get<std::vector<FriendEntry>>()) {
      if (entry.playFabId != other.id) continue;
      std::string all;
      for (const std::string& tag : entry.tags.value_or(std::vector<std::string>{"friend"})) all += tag + " ";
      return all;
    }
    return "none";
  }
  static Json To(const Game& other) { return {{"friendPlayFabId", other.id}}; }
};

TEST_F(PlayersTest, TheSameIdentityIsTheSameAccount) {
  // The identity decides which account it is, and the second argument names the installation. Two
  // sign-ins from the phone don't count as a login elsewhere, but the one from the tablet does.
  Game first = NewGame("p1").SignIn("secret", "phone");
  Game second = NewGame("p2").SignIn("secret", "phone");
  EXPECT_EQ(first.id, second.id);
  EXPECT_FALSE(first.Ask("GetAccountInfo", nullptr).error);  // both tickets stay good
  EXPECT_EQ(first.Result("checkAlreadyLoggedIn", {{"sessionTicket", first.ticket}}), false);
  NewGame("p3").SignIn("secret", "tablet");
  EXPECT_EQ(first.Result("checkAlreadyLoggedIn", {{"sessionTicket", first.ticket}}), true);
  // Changes only the copy that this game sends. The real ticket stays known to the server.
  first.ticket = "forged";
  EXPECT_EQ(first.Ask("GetAccountInfo", nullptr).error->code, BackendError::kNotSignedIn);
}

TEST_F(PlayersTest, NamesAreUniqueWhateverTheCaseAndFreeAtOnce) {
  Game ann = Player("Ann"), bob = Player("Bob");
  EXPECT_TRUE(bob.Ask("SetDisplayName", {{"name", "aNN"}}).error);
  EXPECT_FALSE(ann.Ask("SetDisplayName", {{"name", "Anna"}}).error);
  // Ann has just become Anna, so her old name is free without any delay. Bob was refused the same
  // name, in other capitals, two lines earlier.
  EXPECT_FALSE(bob.Ask("SetDisplayName", {{"name", "ANN"}}).error);
  // Two characters are too few and 21 too many. The last name is a single character of four bytes,
  // so a length counted in bytes wouldn't be enough to refuse it.
  for (const char* name : {"xy", "123456789012345678901", "a\nb\nc", "\xF0\x9F\x98\x80"}) {
    EXPECT_TRUE(bob.Ask("SetDisplayName", {{"name", name}}).error) << name;
  }
  // Bob is called ANN by now, so the search ignores capitals and finds him, not the former Ann.
  EXPECT_EQ(ann.Ask("AccountInfoOf", {{"player", "ann"}}).result.get<AccountInfo>().playFabId, bob.id);
  EXPECT_EQ(ann.Ask("AccountInfoOf", {{"player", "Zoe"}}).error->code, BackendError::kAccountNotFound);
}

TEST_F(PlayersTest, RenamingCostsFromTheSecondTimeOn) {
  Game ann = Player("Ann");
  EXPECT_EQ(ann.Result("canChangeNickname"), 0);
  ann.Ask("SetDisplayName", {{"name", "Anna"}});
  // The second renaming is paid for when the game asks, not when the name changes: 1000 - 200 =
  // 800.
  EXPECT_EQ(ann.Result("canChangeNickname"), 1);
  EXPECT_EQ(ann.Balance("GD"), 800);
  EXPECT_EQ(ann.Result("canChangeNickname"), 0);  // paid, but the name is still the same
  // Leaves 800 - 700 = 100, less than the price of 200. The renaming below still works, as it was
  // already paid, but the next question gets -1.
  ann.Ask("SubtractCurrency", {{"code", "GD"}, {"amount", 700}});
  ann.Ask("SetDisplayName", {{"name", "Annie"}});
  EXPECT_EQ(ann.Result("canChangeNickname"), -1);
}

TEST_F(PlayersTest, FriendsRequestAcceptAndBlock) {
  Game ann = Player("Ann"), bob = Player("Bob");
  ann.Result("requestFriend", To(bob));
  EXPECT_EQ(TagsOf(ann, bob), "outgoing ");
  EXPECT_EQ(TagsOf(bob, ann), "incoming showNotification showNotificationIcon ");
  // With resetIcons false only showNotification goes, and the icon's tag stays until it is reset
  // as well.
  bob.Result("resetFriendNotificationTags", {{"friends", {ann.id}}, {"resetIcons", false}});
  EXPECT_EQ(TagsOf(bob, ann), "incoming showNotificationIcon ");
  ann.Result("acceptFriend", To(bob));  // nobody accepts his own request
  EXPECT_EQ(TagsOf(ann, bob), "outgoing ");
  bob.Result("requestFriend", To(ann));  // crossing requests are an acceptance
  EXPECT_EQ(TagsOf(ann, bob), "friend ");
  bob.Result("blockPlayer", To(ann));
  EXPECT_EQ(TagsOf(bob, ann), "blocked ");
  EXPECT_EQ(TagsOf(ann, bob), "blocker ");
  // The blocked player can't shake off the block by removing the friendship and asking anew.
  ann.Result("removeFriend", To(bob));
  ann.Result("requestFriend", To(bob));
  EXPECT_EQ(TagsOf(bob, ann), "blocked ");  // nothing reaches him
  bob.Result("unblockPlayer", To(ann));
  bob.Result("removeFriend", To(ann));
  EXPECT_EQ(TagsOf(bob, ann), "none");
  ann.Result("requestFriend", {{"friendPlayFabId", "nobody"}});

  bob.Result("blockPlayer", To(ann));  // a stranger by now
  // Sent while the block holds. Bob doesn't see it even after unblocking her, but it is kept, so
  // his own request below meets it and makes them friends.
  ann.Result("requestFriend", To(bob));
  bob.Result("unblockPlayer", To(ann));
  EXPECT_EQ(TagsOf(bob, ann), "none");
  bob.Result("requestFriend", To(ann));  // her request still stands
  EXPECT_EQ(TagsOf(bob, ann), "friend ");
}

TEST_F(PlayersTest, NothingSecretIsToldOfOthers) {
  Game ann = Player("Ann"), bob = Player("Bob");
  PlayerSettingsData::PlayerProgress progress;
  // The token and the recent players are for Ann alone, while the level may be seen by others.
  progress.tournamentToken = "cup-secret";
  progress.RecentPlayers = {{"Zoe", "Z"}};
  progress.CurrentLevel = 7;
  ann.Write("Progress", progress);
  const std::string told = bob.Result("getPlayerInfo", {{"playFabId", ann.id}}).get<std::string>() +
                           bob.Result("getAnotherPlayerInfo", {{"playFabId", ann.id}}).get<std::string>() +
                           bob.Result("userOnlineStatusEXT", {{"playFabId", ann.id}}).get<std::string>();
  // Proves that the answers contain Ann's progress at all. Without this, the searches below would
  // also succeed on empty answers.
  EXPECT_NE(told.find("\"CurrentLevel\":7"), std::string::npos);
  EXPECT_EQ(told.find("cup-secret"), std::string::npos);
  EXPECT_EQ(told.find("Zoe"), std::string::npos);
  EXPECT_EQ(told.find(ann.ticket), std::string::npos);
}

TEST_F(PlayersTest, ASquadKeepsItsPlaces) {
  Game ann = Player("Ann"), bob = Player("Bob"), cid = Player("Cid");
  // The script answers with the host's squad as a JSON text, which is why the result is parsed a
  // second time.
  const auto invite = [](Game& host, const Game& guest) {
    return Json::parse(host.Result("invitePlayer", {{"playFabId", guest.id}, {"room", "r"}, {"region", "eu"}})
                           .get<std::string>());
  };
  EXPECT_EQ(invite(ann, bob)["socket1"]["state"], "invited");
  EXPECT_EQ(Json::parse(bob.Result("checkInvitation").get<std::string>())["inviter"], ann.id);
  EXPECT_EQ(Json::parse(bob.Result("acceptInvitation").get<std::string>())["socket1"]["state"], "accepted");
  invite(cid, bob);  // he has accepted elsewhere and stays there
  EXPECT_EQ(Json::parse(bob.Result("checkInvitation").get<std::string>())["inviter"], ann.id);
  // Names only socket1, the place that Bob has in Ann's squad.
  const Json places{{"allSockets", false}, {"socket1", true}, {"socket2", false}, {"socket3", false}};
  bob.Result("resetInvitation", places);
  // Also shows that Cid's invitation wasn't kept waiting. Otherwise it would come up now that Bob
  // has left Ann.
  EXPECT_TRUE(bob.Result("checkInvitation").is_null());
  // Bob joins Cid by himself here. The invitation is passed as a JSON text inside the arguments
  // and needs only the inviter.
  bob.Result("applyInvitation", {{"inv", JsonText(Json{{"inviter", cid.id}})}});
  EXPECT_EQ(Json::parse(bob.Result("checkInvitation").get<std::string>())["inviter"], cid.id);
  // Cid has a guest, but is nobody's guest himself, so Ann's invitation reaches him.
  invite(ann, cid);  // a host who hasn't accepted anything is asked
  EXPECT_EQ(Json::parse(cid.Result("checkInvitation").get<std::string>())["inviter"], ann.id);
  clock.Advance(121);
  EXPECT_TRUE(bob.Result("checkInvitation").is_null());  // the host has gone silent
}

TEST_F(PlayersTest, BoardsShowThePlayerAlsoWithoutAScore) {
  std::vector<Game> players;
  for (const char* name : {"Ann", "Bob", "Cid"}) {
    players.push_back(Player(name));
    // Ann and Cid both score 50. The second between them settles the tie, and the earlier score
    // stands first.
    clock.Advance(1);
    players.back().Result("gv_matchEnded", {{"score", name[0] == 'B' ? 90 : 50}});
  }
  Game zoe = Player("Zoe");
  // Writes each entry as position, name and value, so "1Ann50 " is Ann in second place with 50.
  // Positions start at 0.
  const auto board = [&](Json request) {
    std::string text;
    for (const auto& entry :
         zoe.Ask("Leaderboard", std::move(request)).result.get<std::vector<LeaderboardEntry>>()) {
      text += std::to_string(entry.position) + entry.displayName + std::to_string(entry.value) + " ";
    }
    return text;
  };
  EXPECT_EQ(board({{"statistic", "GV_BestScore"}, {"count", 2}}), "0Bob90 1Ann50 ");
  // With a count of 1, the board around a player is just his own row.
  EXPECT_EQ(board({{"statistic", "GV_BestScore"}, {"count", 1}, {"around", players[2].id}}), "2Cid50 ");
  // Zoe has no score. She appears only on a board around herself, behind all the others and with
  // 0.
  EXPECT_EQ(board({{"statistic", "GV_BestScore"}, {"count", 1}, {"around", zoe.id}}), "3Zoe0 ");

  players[0].Result("requestFriend", To(zoe));
  zoe.Result("requestFriend", To(players[0]));
  // The friends' board leaves Zoe out as long as she has no score, unless it is asked for around
  // her. With her 60 points she is listed without that, ahead of Ann.
  EXPECT_EQ(board({{"statistic", "GV_BestScore"}, {"friendsOnly", true}}), "0Ann50 ");
  EXPECT_EQ(board({{"statistic", "GV_BestScore"}, {"around", zoe.id}, {"friendsOnly", true}}), "1Zoe0 ");
  zoe.Result("gv_matchEnded", {{"score", 60}});
  EXPECT_EQ(board({{"statistic", "GV_BestScore"}, {"friendsOnly", true}}), "0Zoe60 1Ann50 ");
}

TEST_F(PlayersTest, ARoomTicketHoldsOnceForOnePlayer) {
  Game ann = Player("Ann");
  const auto ticket = ann.Ask("RealtimeTicket", {{"applicationId", "app"}}).result.get<std::string>();
  // An attempt for the wrong player must not use the ticket up, since Ann's own attempt follows
  // and has to succeed.
  EXPECT_FALSE(server.TakeRoomTicket("app", "other", ticket));
  EXPECT_TRUE(server.TakeRoomTicket("app", ann.id, ticket));
  EXPECT_FALSE(server.TakeRoomTicket("app", ann.id, ticket));
  // A fresh ticket that nobody has tried, so its age is the only reason to refuse it.
  const auto late = ann.Ask("RealtimeTicket", {{"applicationId", "app"}}).result.get<std::string>();
  clock.Advance(61);
  EXPECT_FALSE(server.TakeRoomTicket("app", ann.id, late));
}

// Whatever arrives gets an answer, and no other player's row changes.
TEST_F(PlayersTest, HostileRequestsChangeNothingOfOthers) {
  Game ann = Player("Ann"), eve = Player("Eve");
  const Json before = ann.Everything();
  const std::vector<std::string> scripts{"addItem",       "getReward",      "addCrateItems",   "dailyBonus",
                                         "requestFriend", "invitePlayer",   "applyInvitation", "getTrial",
                                         "matchEnded",    "resetInvitation"};
  // Ann's id is among the values, so some requests are directed at her. The others are of wrong
  // types, out of range or malformed.
  const std::vector<Json> values{nullptr,
                                 -1,
                                 1e300,
                                 INT64_MAX,
                                 "",
                                 "'; DROP TABLE accounts; --",
                                 ann.id,
                                 Json::array({1}),
                                 Json::object(),
                                 true,
                                 "\xFF\xFE",
                                 std::string(5000, 'x')};
  const std::vector<std::string> names{
      "type",      "itemID",  "gunID", "count",   "tag",    "id",     "itemId",
      "crateId",   "itemIDs", "types", "counts",  "day",    "inv",    "playFabId",
      "room",      "score",   "kills", "victory", "deaths", "rating", "friendPlayFabId",
      "allSockets"};
  for (int i = 0; i < 4000; ++i) {
    Json arguments = Json::object();
    for (const std::string& name : names) {
      // Leaves out about one argument in five. The upper bound of Below is excluded, so the number
      // of values can be passed as it is.
      if (dice.Share() < 0.8f)
        arguments[name] = values[static_cast<std::size_t>(dice.Below(0, static_cast<int>(values.size())))];
    }
    eve.Script(scripts[static_cast<std::size_t>(dice.Below(0, static_cast<int>(scripts.size())))], arguments);
  }
  EXPECT_GE(eve.Balance("GD"), 0);
  EXPECT_GE(eve.Balance("CS"), 0);
  // The copy was taken before the first of the 4000 requests, so a single change to Ann's data
  // shows here, though not which request made it.
  EXPECT_EQ(ann.Everything(), before);
}

}
