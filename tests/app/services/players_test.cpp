// Accounts, friends, squads and rankings. Every test runs twice: within one process, and over HTTP.
#include <thread>

#include "app/service_host.h"
#include "engine/base/text.h"
#include "engine/net/http.h"
#include "engine/net/http_server.h"
#include "engine/scene/frame.h"
#include "engine/storage/files.h"
#include "services/backend/records/player_settings_data.h"
#include "tests/support/log_lines.h"
#include "tests/support/shop.h"

namespace {

EconomyContent SmallContent() {
  EconomyContent content;
  content.backend = SmallEconomy();
  return content;
}

enum class Door { Process, Http };

// Answer is the one place where the two doors differ: it calls the backend directly or goes
// through a real HTTP server. It also collects the secrets that pass through it, so that later
// answers and, at the end, the log can be searched for them.
class PlayersTest : public BackendTest, public testing::WithParamInterface<Door> {
 protected:
  PlayersTest() {
    if (GetParam() == Door::Process) return;
    Http::AllowOutside(true);
    http_.Mount("/backend", [this](const HttpRequest& request) { return host.AnswerBackend(request); });
    EXPECT_TRUE(http_.Start());
  }
  void TearDown() override {
    // The server is stopped first, so that no request can still add lines while the log is being
    // searched.
    http_.Stop();
    for (const std::string& secret : secrets_) EXPECT_THAT(log_.With(secret), testing::IsEmpty());
  }

  // Checks that no secret is ever repeated in an answer.
  BackendAnswer Answer(const BackendRequest& request) override {
    const BackendAnswer answer =
        GetParam() == Door::Http ? OverHttp(request) : host.Backend().Handle(request);
    const std::string text = JsonText(answer);
    for (const std::string& secret : secrets_)
      EXPECT_EQ(text.find(secret), text.npos)
          << secret << " must not be in the answer to " << request.operation;
    // New secrets are added only after the search above, because the answer that hands out a
    // ticket has to contain it. From the next answer on, it counts as a leak.
    if (request.operation == "Login") {
      secrets_.insert({request.arguments["identity"]["value"], request.arguments["installation"],
                       answer.result["sessionTicket"]});
    }
    if (request.operation == "RealtimeTicket" && !answer.error)
      secrets_.insert(answer.result.get<std::string>());
    return answer;
  }

  // Returns the tags in the order of the list, each followed by a space, so the tests compare
  // their order as well. An entry without tags gives "friend ", and a player who isn't in the list
  // gives "none".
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

  // Declared before http_, so that it outlives the server whose handler calls it.
  ServiceHost host{Files::PlayerFolder() / "services", SmallContent(), {}};

 private:
  BackendAnswer OverHttp(const BackendRequest& request) {
    Json body = request;
    // Over HTTP the ticket travels in a header, so it is taken out of the body. The backend must
    // find it there for both doors to behave alike.
    body.erase("ticket");
    const auto call = Http::Send({.method = "POST",
                                  .address = "http://127.0.0.1:" + std::to_string(http_.Port()) + "/backend",
                                  .headers = {{"X-Ticket", request.ticket}},
                                  .body = JsonText(body),
                                  .seconds = 10});
    // The answer comes from a real server and takes real time, so frames are run with short pauses
    // until it has arrived.
    while (!call.Done()) {
      std::this_thread::sleep_for(std::chrono::microseconds(100));
      Frame::Run(0);
    }
    // An answer that can't be read becomes an empty one, so the test fails at its own expectation
    // rather than by an exception here.
    return ReadJson<BackendAnswer>(call.Answer().body, "The answer").value_or(BackendAnswer{});
  }

  LogLines log_;
  std::set<std::string> secrets_;
  // No port is given here, which is why OverHttp asks the running server for it.
  HttpServer http_{{.host = "127.0.0.1"}};
};
INSTANTIATE_TEST_SUITE_P(Doors, PlayersTest, testing::Values(Door::Process, Door::Http),
                         [](const auto& door) {
                           return door.param == Door::Http ? "OverHttp" : "InTheProcess";
                         });

TEST_P(PlayersTest, TheSameIdentityIsTheSameAccount) {
  Game first = NewGame("p1").SignIn("secret", "phone");
  Game second = NewGame("p2").SignIn("secret", "phone");
  EXPECT_EQ(first.id, second.id);
  // Two sessions of a player can be valid at the same time.
  EXPECT_FALSE(first.Ask("GetAccountInfo", nullptr).error);
  // Both sessions come from the installation "phone", so the second one doesn't count as a login
  // elsewhere. The login from "tablet" below does.
  EXPECT_EQ(first.Result("checkAlreadyLoggedIn", {{"sessionTicket", first.ticket}}), false);
  NewGame("p3").SignIn("secret", "tablet");
  EXPECT_EQ(first.Result("checkAlreadyLoggedIn", {{"sessionTicket", first.ticket}}), true);
  first.ticket = "forged";
  EXPECT_EQ(first.Ask("GetAccountInfo", nullptr).error->code, BackendError::kNotSignedIn);
}

TEST_P(PlayersTest, NamesAreUniqueRegardlessOfCaseAndReusable) {
  Game ann = Player("Ann"), bob = Player("Bob");
  EXPECT_TRUE(bob.Ask("SetDisplayName", {{"name", "aNN"}}).error);
  EXPECT_TRUE(bob.Ask("SetDisplayName", {{"name", ann.id}}).error);
  EXPECT_FALSE(ann.Ask("SetDisplayName", {{"name", "Anna"}}).error);
  // Ann is called Anna by now, so her old name is free again, in any spelling of its letters.
  EXPECT_FALSE(bob.Ask("SetDisplayName", {{"name", "ANN"}}).error);
  // Too short, too long (21 characters), line breaks, an emoji, nothing but blanks, and names with
  // invisible characters or outer spaces that would look just like "Anna" to other players.
  for (const char* name :
       {"xy", "123456789012345678901", "a\nb\nc", "\xF0\x9F\x98\x80", "    ", "Anna\u200B", "\u202Eanna",
        "\u3164\u3164\u3164", " Anna ", "Anna\u00A0", "Anna\uFE0F", "Anna\uFFFC"}) {
    EXPECT_TRUE(bob.Ask("SetDisplayName", {{"name", name}}).error) << name;
  }
  // Bob is "ANN" now. The search ignores case and the invisible character at the end, although no
  // name may contain one.
  EXPECT_EQ(ann.Ask("AccountInfoOf", {{"player", "ann\uFE0F"}}).result.get<AccountInfo>().playFabId, bob.id);
  EXPECT_EQ(ann.Ask("AccountInfoOf", {{"player", "Zoe"}}).error->code, BackendError::kAccountNotFound);
  // The wide space is stored as a plain one, so the same name typed with either kind finds the
  // same player. The last line shows that a no-break space doesn't make it a different name
  // either.
  EXPECT_EQ(ann.Ask("SetDisplayName", {{"name", "Max\u3000Power"}}).result, "Max Power");
  EXPECT_EQ(bob.Ask("AccountInfoOf", {{"player", "max\u3000power"}}).result.get<AccountInfo>().playFabId,
            ann.id);
  EXPECT_TRUE(bob.Ask("SetDisplayName", {{"name", "Max\u00A0Power"}}).error);
}

TEST_P(PlayersTest, OnlyTheFirstRenamingIsFree) {
  Game ann = Player("Ann");
  // The script answers 0 if the next renaming costs nothing more, 1 if it has just taken the
  // price, and -1 if the player can't pay.
  EXPECT_EQ(ann.Result("canChangeNickname"), 0);
  ann.Ask("SetDisplayName", {{"name", "Anna"}});
  EXPECT_EQ(ann.Result("canChangeNickname"), 1);
  EXPECT_EQ(ann.Balance("GD"), 800);
  EXPECT_EQ(ann.Result("canChangeNickname"), 0);  // already paid, because the name hasn't changed since
  // Leaves 100 of the 800. The renaming to Annie is the one paid for above, so the next question
  // finds too little money for another.
  ann.Ask("SubtractCurrency", {{"code", "GD"}, {"amount", 700}});
  ann.Ask("SetDisplayName", {{"name", "Annie"}});
  EXPECT_EQ(ann.Result("canChangeNickname"), -1);
}

TEST_P(PlayersTest, FriendshipsCanBeRequestedAcceptedAndBlocked) {
  Game ann = Player("Ann"), bob = Player("Bob");
  ann.Result("requestFriend", To(bob));
  EXPECT_EQ(TagsOf(ann, bob), "outgoing ");
  EXPECT_EQ(TagsOf(bob, ann), "incoming showNotification showNotificationIcon ");
  // Without resetIcons, only the notification is marked as seen and the icon stays.
  bob.Result("resetFriendNotificationTags", {{"friends", {ann.id}}, {"resetIcons", false}});
  EXPECT_EQ(TagsOf(bob, ann), "incoming showNotificationIcon ");
  ann.Result("acceptFriend", To(bob));  // players can't accept their own requests
  EXPECT_EQ(TagsOf(ann, bob), "outgoing ");
  bob.Result("requestFriend", To(ann));  // if both send a request, they become friends
  EXPECT_EQ(TagsOf(ann, bob), "friend ");
  bob.Result("blockPlayer", To(ann));
  EXPECT_EQ(TagsOf(bob, ann), "blocked ");
  EXPECT_EQ(TagsOf(ann, bob), "blocker ");
  // Ann can't get rid of the block by removing Bob and asking anew: he still sees her as blocked,
  // not as incoming.
  ann.Result("removeFriend", To(bob));
  ann.Result("requestFriend", To(bob));
  EXPECT_EQ(TagsOf(bob, ann), "blocked ");  // requests don't reach players who have blocked the sender
  bob.Result("unblockPlayer", To(ann));
  bob.Result("removeFriend", To(ann));
  EXPECT_EQ(TagsOf(bob, ann), "none");
  ann.Result("requestFriend", {{"friendPlayFabId", "nobody"}});

  bob.Result("blockPlayer", To(ann));  // they no longer have any relation
  // This request is kept but hidden from Bob. Lifting the block doesn't reveal it, yet it counts
  // as soon as he sends one himself, and the two become friends.
  ann.Result("requestFriend", To(bob));
  bob.Result("unblockPlayer", To(ann));
  EXPECT_EQ(TagsOf(bob, ann), "none");
  bob.Result("requestFriend", To(ann));  // her request is still open
  EXPECT_EQ(TagsOf(bob, ann), "friend ");
}

TEST_P(PlayersTest, RequestsByStrangersDontBlockThoseOfFriends) {
  constexpr int kStrangers = 60;
  Game ann = Player("Ann"), bob = Player("Bob");
  const auto askBy = [&](const std::string& name) { Player(name).Result("requestFriend", To(ann)); };
  for (int i = 0; i < kStrangers; ++i) askBy("stranger" + ToText(i));
  bob.Result("requestFriend", To(ann));
  // 61 requests are open, but the list ends at 50 entries. Bob asked last and must still be among
  // them.
  EXPECT_EQ(ann.Ask("Friends", {{"withAvatars", false}}).result.size(), 50u);
  EXPECT_NE(TagsOf(ann, bob), "none");
}

TEST_P(PlayersTest, RepeatedFriendRequestsAreSoonOnlyMarked) {
  Game ann = Player("Ann"), bob = Player("Bob"), zoe = Player("Zoe");
  const std::string announced = "incoming showNotification showNotificationIcon ";
  // Removing first makes the next request a new one; otherwise the earlier one would still be
  // open.
  const auto askAnew = [&](Game& player) {
    player.Result("removeFriend", To(ann));
    player.Result("requestFriend", To(ann));
    return TagsOf(ann, player);
  };
  EXPECT_EQ(askAnew(bob), announced);
  EXPECT_EQ(askAnew(bob), announced);
  // The third request within ten minutes still arrives, but without the notification.
  EXPECT_EQ(askAnew(bob), "incoming showNotificationIcon ");
  EXPECT_EQ(askAnew(zoe), announced);  // Bob's requests don't count towards Zoe's limit
  clock.Advance(600);
  EXPECT_EQ(askAnew(bob), announced);
}

TEST_P(PlayersTest, DeclinedInvitationsByStrangersAreLimited) {
  Game ann = Player("Ann"), bob = Player("Bob"), zoe = Player("Zoe");
  // Names only the first of the three places, which is the one that invite reads.
  const Json firstPlace{{"allSockets", false}, {"socket1", true}, {"socket2", false}, {"socket3", false}};
  const auto invite = [&](Game& host) {
    const Json squad = host.Result("invitePlayer", {{"playFabId", ann.id}, {"room", "r"}, {"region", "eu"}});
    const std::string state = Json::parse(squad.get<std::string>())["socket1"]["state"];
    // Both sides must agree: Ann has an invitation exactly when the host is told "invited".
    EXPECT_EQ(ann.Result("checkInvitation").is_null(), state != "invited");
    return state;
  };
  const auto invitations = [&](bool accepts) {  // how many of Bob's 20 invitations reach Ann
    int seen = 0;
    for (int i = 0; i < 20; ++i) {
      seen += invite(bob) == "invited";
      if (accepts) ann.Result("acceptInvitation");
      ann.Result("resetInvitation", firstPlace);
    }
    return seen;
  };
  // While Ann accepts, all invitations reach her: players who have met may play many matches together.
  EXPECT_EQ(invitations(true), 20);
  // Eight declined invitations get through and the other twelve don't. The twenty that she
  // accepted before haven't used up this number.
  EXPECT_EQ(invitations(false), 8);
  EXPECT_EQ(invite(bob), "busy");  // Bob sees that his invitation hasn't reached Ann
  EXPECT_EQ(invite(zoe), "invited");
  ann.Result("resetInvitation", firstPlace);
  ann.Result("requestFriend", To(bob));
  bob.Result("requestFriend", To(ann));
  // Friends aren't limited, so all twenty arrive, even though Bob was turned away just before.
  EXPECT_EQ(invitations(false), 20);
}

TEST_P(PlayersTest, OthersSeeNoSecrets) {
  Game ann = Player("Ann"), bob = Player("Bob");
  PlayerSettingsData::PlayerProgress progress;
  progress.tournamentToken = "cup-secret";
  progress.RecentPlayers = {{"Zoe", "Z"}};
  progress.CurrentLevel = 7;
  ann.Write("Progress", progress);
  ann.Write("Info", PlayerSettingsData::PlayerInfo{"DE", "", "Her Phone"});
  const std::string told = bob.Result("getPlayerInfo", {{"playFabId", ann.id}}).get<std::string>() +
                           bob.Result("getAnotherPlayerInfo", {{"playFabId", ann.id}}).get<std::string>() +
                           bob.Result("userOnlineStatusEXT", {{"playFabId", ann.id}}).get<std::string>();
  // Shows that the answers do contain Ann's progress. Without this, empty answers would pass all
  // the searches below.
  EXPECT_NE(told.find("\"CurrentLevel\":7"), std::string::npos);
  EXPECT_EQ(told.find("cup-secret"), std::string::npos);
  EXPECT_EQ(told.find("Zoe"), std::string::npos);
  EXPECT_EQ(told.find("Her Phone"), std::string::npos);
  EXPECT_EQ(told.find(ann.ticket), std::string::npos);
}

TEST_P(PlayersTest, ListsShowTheCurrentLevel) {
  Game ann = Player("Ann"), bob = Player("Bob");
  ann.Result("requestFriend", To(bob));
  bob.Result("requestFriend", To(ann));
  PlayerSettingsData::PlayerProgress progress;
  progress.KillSign = "<b>";  // not the name of a kill sign
  // Writes the level and reads the list straight afterwards, so a list that kept an older copy of
  // the progress would show 7 instead of 8.
  const auto shownAt = [&](int level) {
    progress.CurrentLevel = level;
    ann.Write("Progress", progress);
    const auto friends = bob.Ask("Friends", {{"withAvatars", true}}).result.get<std::vector<FriendEntry>>();
    return Json::parse(friends.at(0).status).at("playerInfo");
  };
  EXPECT_EQ(shownAt(7)["CurrentLevel"], 7);
  EXPECT_EQ(shownAt(8)["CurrentLevel"], 8);
  EXPECT_NE(shownAt(8)["KillSign"], "<b>");
}

TEST_P(PlayersTest, BlockedPlayersSeeTheOtherAsOffline) {
  Game ann = Player("Ann"), bob = Player("Bob");
  ann.Result("requestFriend", To(bob));
  bob.Result("requestFriend", To(ann));
  ann.Result("setPlayerLastRoomName", {{"name", "room 7"}});
  // Joins all three ways in which Bob can learn about Ann, so that a room name left in any one of
  // them is found.
  const auto told = [&] {
    return bob.Result("getPlayerInfo", {{"playFabId", ann.id}}).get<std::string>() +
           bob.Result("userOnlineStatusEXT", {{"playFabId", ann.id}}).get<std::string>() +
           bob.Ask("Friends", {{"withAvatars", true}}).result.dump();
  };
  // The room must be visible before the block, or its absence afterwards would prove nothing.
  EXPECT_NE(told().find("room 7"), std::string::npos);
  ann.Result("blockPlayer", To(bob));
  EXPECT_EQ(told().find("room 7"), std::string::npos);
  bob.Result("invitePlayer", {{"playFabId", ann.id}, {"room", "r"}, {"region", "eu"}});
  EXPECT_TRUE(ann.Result("checkInvitation").is_null());
}

TEST_P(PlayersTest, AnAcceptedInvitationOutlastsOtherInvitations) {
  Game ann = Player("Ann"), bob = Player("Bob"), cid = Player("Cid");
  const auto invite = [](Game& host, const Game& guest) {
    return Json::parse(host.Result("invitePlayer", {{"playFabId", guest.id}, {"room", "r"}, {"region", "eu"}})
                           .get<std::string>());
  };
  EXPECT_EQ(invite(ann, bob)["socket1"]["state"], "invited");
  // Gives the two invitations different times. Ann's is the older one, so it is the one that Bob
  // sees.
  clock.Advance(1);
  EXPECT_EQ(invite(cid, bob)["socket1"]["state"], "invited");
  EXPECT_EQ(Json::parse(bob.Result("checkInvitation").get<std::string>())["inviter"], ann.id);
  EXPECT_EQ(Json::parse(bob.Result("acceptInvitation").get<std::string>())["socket1"]["state"], "accepted");
  // Bob's acceptance of Ann's invitation has emptied the place that Cid was keeping for him.
  EXPECT_TRUE(Json::parse(cid.Result("checkInvitation").get<std::string>())["socket1"].is_null());
  EXPECT_EQ(invite(ann, bob)["socket1"]["state"], "accepted");  // Bob's answer still counts
  invite(cid, bob);  // Bob has accepted another invitation, and stays there
  EXPECT_EQ(Json::parse(bob.Result("checkInvitation").get<std::string>())["inviter"], ann.id);
  const Json places{{"allSockets", false}, {"socket1", true}, {"socket2", false}, {"socket3", false}};
  // Bob gives up his place with Ann, and Cid's invitation, which was repeated in the meantime,
  // takes its turn.
  bob.Result("resetInvitation", places);
  EXPECT_EQ(Json::parse(bob.Result("checkInvitation").get<std::string>())["inviter"], cid.id);
  invite(ann, cid);  // Cid can be invited, because he leads a squad but hasn't accepted any invitation
  EXPECT_EQ(Json::parse(cid.Result("checkInvitation").get<std::string>())["inviter"], ann.id);
  clock.Advance(121);
  EXPECT_TRUE(bob.Result("checkInvitation").is_null());  // the host's game has sent nothing for two minutes
}

TEST_P(PlayersTest, StrangersInvitationsDontReplaceThoseOfFriends) {
  Game ann = Player("Ann"), bob = Player("Bob"), cid = Player("Cid"), eve = Player("Eve");
  const auto invite = [](Game& host, const Game& guest) {
    host.Result("invitePlayer", {{"playFabId", guest.id}, {"room", "r"}, {"region", "eu"}});
  };
  const auto hostOf = [](const Json& squad) {
    return squad.is_null() ? "nobody" : Json::parse(squad.get<std::string>())["inviter"].get<std::string>();
  };
  ann.Result("requestFriend", To(bob));
  bob.Result("requestFriend", To(ann));
  invite(eve, bob);
  invite(ann, bob);
  // Eve invites both before and after Ann, so neither the first nor the last invitation decides
  // here: the friend's does.
  invite(eve, bob);
  EXPECT_EQ(hostOf(bob.Result("checkInvitation")), ann.id);
  invite(eve, cid);
  clock.Advance(1);
  invite(ann, cid);
  // Cid knows neither of them, so the first invitation counts.
  EXPECT_EQ(hostOf(cid.Result("checkInvitation")), eve.id);
  // Naming the inviter chooses among the open invitations, so Cid can take Ann's although Eve's is
  // the one being shown.
  EXPECT_EQ(hostOf(cid.Result("acceptInvitation", {{"inviter", ann.id}})), ann.id);
  EXPECT_EQ(hostOf(cid.Result("checkInvitation")), ann.id);
  // Eve has stopped waiting for an answer.
  EXPECT_EQ(hostOf(cid.Result("acceptInvitation", {{"inviter", eve.id}})), "nobody");

  invite(eve, ann);  // Ann leads Cid's squad by now
  // Ann gets her own squad as long as Cid is in it, and Eve's invitation has to wait. It appears
  // once he has left.
  EXPECT_EQ(hostOf(ann.Result("checkInvitation")), ann.id);
  cid.Result("applyInvitation", {{"inv", ""}});  // Cid leaves
  EXPECT_EQ(hostOf(ann.Result("checkInvitation")), eve.id);
}

TEST_P(PlayersTest, TheRoomsLearnWhoIsInvitedAndUnderWhichName) {
  Game ann = Player("Ann"), bob = Player("Bob");
  const RoomAccess access = host.AccessToRooms();
  // Asks whether Bob may enter a room of Ann's. An invitation matters only if the room is both
  // gathering players and closed; with just one of the two, anyone may enter.
  const auto isIn = [&](bool gathers, bool isClosed) {
    return access.letsIn(bob.id, ann.id, {{"MatchLobby", gathers}, {"RoomClosed", isClosed}});
  };
  EXPECT_FALSE(isIn(true, true));
  EXPECT_TRUE(isIn(true, false) && isIn(false, true));
  ann.Result("invitePlayer", {{"playFabId", bob.id}, {"room", "r"}, {"region", "eu"}});
  EXPECT_TRUE(isIn(true, true));
  bob.Result("acceptInvitation");
  EXPECT_TRUE(isIn(true, true));
  // Taking back the place also takes back the right to enter, even though Bob had accepted.
  ann.Result("resetInvitation",
             {{"allSockets", false}, {"socket1", true}, {"socket2", false}, {"socket3", false}});
  EXPECT_FALSE(isIn(true, true));

  bob.Ask("RealtimeTicket", {{"applicationId", "app"}});
  // The second argument is the name that the game claims. The account's own name wins, and the
  // renaming below takes effect without a new ticket.
  EXPECT_EQ(access.nameOf(bob.id, "Ann"), "Bob");
  bob.Ask("SetDisplayName", {{"name", "Bobby"}});
  EXPECT_EQ(access.nameOf(bob.id, "Ann"), "Bobby");
}

TEST_P(PlayersTest, NobodyCanTakeOverAnotherPlayersSocialId) {
  Game ann = Player("Ann"), eve = Player("Eve");
  const auto link = [](Game& game, const std::string& token) {
    const Json identity{{"kind", IdentityKind::SocialNetwork}, {"value", token}, {"password", ""}};
    const auto answer = game.Ask("Link", {{"identity", identity}, {"force", true}, {"socialName", "A"}});
    // Gives 0 for success and otherwise the error's code, so that a test can compare both in one
    // line.
    return answer.error ? answer.error->code : 0;
  };
  const auto owner = [&] { return eve.Ask("IdsOfSocialIds", {{"ids", {"7"}}}).result.at(0).at("playFabId"); };
  EXPECT_EQ(link(ann, "7.hers"), 0);
  EXPECT_EQ(owner(), ann.id);
  ann.Ask("Unlink", {{"kind", IdentityKind::SocialNetwork}});
  EXPECT_EQ(owner(), "");
  // The number before the dot is the social id, so both tokens claim id 7. It stays bound to Ann's
  // token even after she has unlinked it, and force doesn't help Eve.
  EXPECT_EQ(link(eve, "7.guessed"), BackendError::kWrongPassword);
  EXPECT_EQ(link(ann, "7.hers"), 0);
  EXPECT_EQ(owner(), ann.id);
}

TEST_P(PlayersTest, BoardsShowThePlayerEvenWithoutAScore) {
  std::vector<Game> players;
  for (const char* name : {"Ann", "Bob", "Cid"}) {
    players.push_back(Player(name));
    // Ann and Cid have the same score, so the time decides: Ann reached 50 first and stands before
    // Cid.
    clock.Advance(1);
    players.back().Result("gv_matchEnded", {{"score", name[0] == 'B' ? 90 : 50}, {"waves", 3}});
  }
  Game zoe = Player("Zoe");
  const auto board = [&](Json request) {
    std::string text;
    for (const auto& entry :
         zoe.Ask("Leaderboard", std::move(request)).result.get<std::vector<LeaderboardEntry>>()) {
      // Position, name and value are joined without gaps, and positions start at 0: "0Bob90 " is
      // the best player, Bob, with 90 points.
      text += std::to_string(entry.position) + entry.displayName + std::to_string(entry.value) + " ";
    }
    return text;
  };
  EXPECT_EQ(board({{"statistic", "GV_BestScore"}, {"count", 2}}), "0Bob90 1Ann50 ");
  EXPECT_EQ(board({{"statistic", "GV_BestScore"}, {"count", 1}, {"around", players[2].id}}), "2Cid50 ");
  // Zoe has no score, so she is shown with 0 after the three who have one, in position 3.
  EXPECT_EQ(board({{"statistic", "GV_BestScore"}, {"count", 1}, {"around", zoe.id}}), "3Zoe0 ");

  players[0].Result("requestFriend", To(zoe));
  zoe.Result("requestFriend", To(players[0]));
  EXPECT_EQ(board({{"statistic", "GV_BestScore"}, {"friendsOnly", true}}), "0Ann50 ");
  // Among friends there are only Ann and Zoe, so Zoe's position is 1 here instead of 3.
  EXPECT_EQ(board({{"statistic", "GV_BestScore"}, {"around", zoe.id}, {"friendsOnly", true}}), "1Zoe0 ");
  zoe.Result("gv_matchEnded", {{"score", 60}, {"waves", 3}});
  EXPECT_EQ(board({{"statistic", "GV_BestScore"}, {"friendsOnly", true}}), "0Zoe60 1Ann50 ");
}

TEST_P(PlayersTest, ARoomTicketIsValidOnceForOnePlayer) {
  Game ann = Player("Ann");
  const auto ticket = ann.Ask("RealtimeTicket", {{"applicationId", "app"}}).result.get<std::string>();
  // An attempt under another player's id fails without using up the ticket, so Ann can still enter
  // with it. Her second attempt fails because the first one has consumed it.
  EXPECT_FALSE(host.TakeRoomTicket("app", "other", ticket));
  EXPECT_TRUE(host.TakeRoomTicket("app", ann.id, ticket));
  EXPECT_FALSE(host.TakeRoomTicket("app", ann.id, ticket));
  clock.Advance(61);  // the next request removes expired tickets
  const auto late = ann.Ask("RealtimeTicket", {{"applicationId", "app"}}).result.get<std::string>();
  clock.Advance(61);
  EXPECT_FALSE(host.TakeRoomTicket("app", ann.id, late));
}

TEST_P(PlayersTest, OnlyThePlayersNewestGameCanEnterRooms) {
  const auto comesIn = [](Game& game) {
    return !game.Ask("RealtimeTicket", {{"applicationId", "app"}}).error;
  };
  Game old = NewGame("p1").SignIn("secret", "this morning's");
  EXPECT_TRUE(comesIn(old));
  Game newest = NewGame("p2").SignIn("secret", "this evening's");
  EXPECT_FALSE(comesIn(old));
  EXPECT_TRUE(comesIn(newest));
  // The latest login decides, not the age of the installation, so the two games change roles.
  old.SignIn("secret", "this morning's");  // the player continues with the older game
  EXPECT_TRUE(comesIn(old));
  EXPECT_FALSE(comesIn(newest));
}

TEST_P(PlayersTest, OthersSeeNoUnreadableTexts) {
  Game ann = Player("Ann"), bob = Player("Bob");
  const std::string longOne(30'000, 'x');
  // Overlong texts, a line break, a control character and one that reverses the direction of
  // writing, each in a field that other players' games may show.
  ann.Write("Progress", {{"CurrentLevel", 7},
                         {"KillSign", longOne},
                         {"KillSignColor", "00\nD390"},
                         {"LeagueWasOpened", {{"Gold\u202E", true}}},
                         {"CurBMContainer", {{"ContainerId", "\a" + longOne}}}});
  for (const char* script : {"getAnotherPlayerInfo", "getPlayerInfo", "userOnlineStatusEXT"}) {
    const std::string told = bob.Result(script, {{"playFabId", ann.id}});
    EXPECT_LT(told.size(), 5000u) << script;
    // JSON writes control characters and quotes with a backslash, so a text without any backslash
    // contains none of them.
    EXPECT_EQ(told.find("\\"), told.npos) << script << told.substr(0, 2000);
    EXPECT_NE(told.find("image_killsign_00"), told.npos) << script;
  }
}

// The rooms service asks for tickets on the thread that serves all matches, so it mustn't wait.
TEST_P(PlayersTest, RoomTicketsNeverWaitForRequestsOrOtherPlayers) {
  Game ann = Player("Ann"), bob = Player("Bob");
  const auto ticketOf = [](Game& game) {
    return game.Ask("RealtimeTicket", {{"applicationId", "app"}}).result.get<std::string>();
  };
  const auto ticket = ticketOf(ann);
  // Twenty tickets for Bob mustn't push out the one that Ann hasn't used yet.
  for (int i = 0; i < 20; ++i) ticketOf(bob);

  Database other(Files::PlayerFolder() / "services/backend.db");
  // Held in an optional so that reset() can end the transaction in the middle of the test.
  std::optional<Database::Transaction> busy(other);  // makes all other requests wait
  std::atomic<bool> answered = false;
  std::thread request([&] {
    host.AnswerBackend({.method = "POST", .headers = {{"X-Ticket", bob.ticket}}, .body = "{}"});
    answered = true;
  });
  // Gives the request time to reach the database and get stuck there. Only then does the next line
  // show that a ticket can be taken meanwhile.
  std::this_thread::sleep_for(std::chrono::milliseconds(300));
  EXPECT_TRUE(host.TakeRoomTicket("app", ann.id, ticket));
  // Proves that the database was still blocked when the ticket was taken.
  EXPECT_FALSE(answered);
  // The transaction must end before join(), because the request is waiting for it and the test
  // would wait for the request.
  busy.reset();
  request.join();
}

}
