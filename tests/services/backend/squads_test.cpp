// Three friends invite each other, accept and leave in any order.
#include "tests/support/shop.h"

namespace {

// Changes squads only through the service's calls, and reads them back only through
// checkInvitation, so the tests judge what a game would show rather than what is stored.
class SquadsTest : public BackendTest {
 protected:
  static constexpr int kFriends = 3;
  static constexpr const char* kNames[kFriends] = {"Ann", "Bob", "Cid"};

  // What the player's game would show: the squad of this inviter, or the one that the service selects.
  Json Seen(int who, const std::string& inviter = {}) {
    // The result is either null or a string that itself holds JSON, hence the second parse. Null
    // becomes a squad with an empty inviter, so callers can read "inviter" without checking first.
    const Json text = friends[who].Result("checkInvitation", {{"inviter", inviter}});
    return text.is_null() ? Json{{"inviter", ""}} : Json::parse(text.get<std::string>());
  }
  static std::string StateIn(const Json& squad, const std::string& account) {
    // The first place that holds the account decides. A missing place reads as null and is
    // skipped, so "" means that the account has no place here, which is also the answer for the
    // empty squad that Seen returns.
    for (const char* socket : {"socket1", "socket2", "socket3"}) {
      const Json place = squad.value(socket, Json());
      if (!place.is_null() && place["playFabId"] == account) return place["state"];
    }
    return "";
  }
  bool HasGuests(int host) {
    // Names the host as the inviter, because without a name the service might select a squad that
    // he has joined elsewhere.
    const Json squad = Seen(host, friends[host].id);
    return std::ranges::any_of(friends, [&](auto& one) { return StateIn(squad, one.id) == "accepted"; });
  }

  void Invite(int host, int guest) {
    friends[host].Result("invitePlayer", {{"playFabId", friends[guest].id}, {"room", "r"}, {"region", "eu"}});
  }
  void Accept(int who, const std::string& inviter) {
    friends[who].Result("acceptInvitation", {{"inviter", inviter}});
  }
  // Frees the account's place in a squad. Hosts can remove any guest, guests only themselves.
  void FreePlaceOf(int who, const std::string& inviter, const std::string& account) {
    const Json squad = Seen(who, inviter);
    // Finds the account's place in the squad as it is now. If the account isn't in it, all three
    // flags are false and the request names no place.
    const auto isHis = [&](const char* name) {
      const Json place = squad.value(name, Json());
      return !place.is_null() && place["playFabId"] == account;
    };
    friends[who].Result("resetInvitation", {{"inviter", inviter},
                                            {"allSockets", false},
                                            {"socket1", isHis("socket1")},
                                            {"socket2", isHis("socket2")},
                                            {"socket3", isHis("socket3")}});
  }
  void End(int host) {
    friends[host].Result("resetInvitation", {{"inviter", friends[host].id},
                                             {"allSockets", true},
                                             {"socket1", false},
                                             {"socket2", false},
                                             {"socket3", false}});
  }

  std::string DoSomething() {
    // Adding 1 or 2 and wrapping around gives one of the two others: for who 2 and an offset of 1,
    // other is (2 + 1) % 3 = 0.
    const int who = dice.Below(0, kFriends), other = (who + dice.Below(1, kFriends)) % kFriends;
    // Read before the action, so accepting and leaving refer to the squad that the player sees at
    // that moment. It can be his own, or empty if he sees none.
    const std::string shown = Seen(who)["inviter"], own = friends[who].id;
    const std::string names = std::string(1, "ABC"[who]) + "ABC"[other];
    switch (dice.Below(0, 10)) {
      case 0:
      case 1:
        // The comma runs the request first and then returns the line for the log. For Ann and Bob,
        // names is "AB", its first letter the one who acts.
        return Invite(who, other), "invites " + names;
      case 2:
      case 3:
        return Accept(who, shown), "accepts " + names.substr(0, 1);
      case 4:
        return FreePlaceOf(who, shown, own), "declines or leaves " + names.substr(0, 1);
      case 5:
        return FreePlaceOf(who, own, friends[other].id), "sends away " + names;
      case 6:
        return End(who), "ends " + names.substr(0, 1);
      case 7:
        friends[who].Result("setPlayerLastRoomName", {{"name", "a match"}, {"isPlaying", true}});
        EXPECT_NE(StateIn(Seen(who), own), "accepted") << "and others wait for him";
        return "plays " + names.substr(0, 1);
      case 8:
        friends[who].SignIn(std::string("identity of ") + kNames[who], "after " + friends[who].ticket);
        // `own` still holds the id from before the sign-in, so both checks look for what the
        // earlier game left behind under that id.
        EXPECT_EQ(Seen(who, own)["inviter"], "") << "and his invitations lead nowhere";
        EXPECT_NE(StateIn(Seen(who), own), "accepted") << "and others wait for him";
        return "begins anew " + names.substr(0, 1);
      default:
        // The other player asks once halfway, so he is silent for 80 seconds at a time and the
        // remaining two for 160. The test of the server's date expects a squad to have ended after
        // 121. Silence doesn't add up over several actions, since CheckWhatAlwaysHolds lets
        // everyone ask after each.
        clock.Advance(80);
        Seen(other);
        clock.Advance(80);
        return "only is heard " + names.substr(1);
    }
  }

  void CheckWhatAlwaysHolds() {
    for (int guest = 0; guest < kFriends; ++guest) {
      const std::string& id = friends[guest].id;
      const Json seen = Seen(guest);
      const std::string own = StateIn(seen, id);
      for (int host = 0; host < kFriends; ++host) {
        const std::string state = StateIn(Seen(host, friends[host].id), id);
        // A game shows one inviter at a time, so this also fails if the guest is accepted in two
        // squads at once.
        if (state == "accepted") {
          EXPECT_EQ(seen["inviter"], friends[host].id) << "and he believes to be elsewhere";
        }
        // An open invitation may stay hidden only while the guest has a place in the squad he
        // sees, or leads a squad with guests himself.
        if (state == "invited") {
          EXPECT_TRUE(!own.empty() || HasGuests(guest)) << "and he is free, and sees no invitation";
        }
      }
    }
  }

  std::vector<Game> friends;
};

TEST_F(SquadsTest, RandomActionsLeaveNobodyWaitingOrInTwoSquads) {
  for (const char* name : kNames) {
    friends.push_back(Player(name));
    friends.back().Write("Progress", {{"TrainingCompleted", true}});
  }
  std::string done;
  // Stops at the first failure, so the end of the log shows the actions that led to it.
  for (int i = 0; i < 500 && !HasFailure(); ++i) {
    done += DoSomething() + "\n";
    CheckWhatAlwaysHolds();
  }
  // Without the minimum, a log shorter than 300 characters would make the unsigned start wrap
  // around, and substr would throw.
  if (HasFailure()) ADD_FAILURE() << done.substr(done.size() - std::min<std::size_t>(done.size(), 300));
}

TEST_F(SquadsTest, BlockingAPlayerEndsOpenInvitationsBetweenTheTwo) {
  for (const char* name : kNames) friends.push_back(Player(name));
  Invite(0, 1);  // Ann invites Bob and Cid, and Bob invites Ann
  Invite(0, 2);
  Invite(1, 0);
  // One block has to end the invitations in both directions. Bob and Ann then see their own squads
  // again, while Ann's invitation to Cid remains.
  friends[1].Result("blockPlayer", {{"friendPlayFabId", friends[0].id}});
  EXPECT_EQ(Seen(1)["inviter"], friends[1].id) << "Bob still sees the invitation";
  EXPECT_EQ(Seen(0)["inviter"], friends[0].id) << "Ann still sees the invitation";
  EXPECT_EQ(Seen(2)["inviter"], friends[0].id) << "Cid has lost his";
}

TEST_F(SquadsTest, BlockingAPlayerEndsTheSquadOfTheTwoButNotOfTheOthers) {
  for (const char* name : kNames) friends.push_back(Player(name));
  // First the leader blocks her guest, then the guest blocks the leader. Unblocking at the end of
  // a round lets the next one invite Bob again.
  for (const auto& [blocking, blocked] : {std::pair{0, 1}, {1, 0}}) {  // Ann leads the squad
    for (const int guest : {1, 2}) {
      Invite(0, guest);
      Accept(guest, friends[0].id);
    }
    friends[blocking].Result("blockPlayer", {{"friendPlayFabId", friends[blocked].id}});
    EXPECT_EQ(StateIn(Seen(0), friends[1].id), "") << "Bob still has his place";
    EXPECT_EQ(Seen(2)["inviter"], friends[0].id) << "Cid has lost his";
    friends[blocking].Result("unblockPlayer", {{"friendPlayFabId", friends[blocked].id}});
  }
}

TEST_F(SquadsTest, SettingTheServersDateEndsNoSquad) {
  for (const char* name : {"Ann", "Bob"}) friends.push_back(Player(name));
  Invite(0, 1);
  Accept(1, friends[0].id);
  // The date first moves an hour ahead, then two back, and so ends an hour behind. Neither step
  // may count as time without a sign of life.
  for (const int hours : {1, -2}) {
    clock.SetUtc(clock.Utc() + TimeSpan::FromHours(hours));
    EXPECT_EQ(Seen(1)["inviter"], friends[0].id) << hours;
  }
  // Unlike the date, this is time that really passes, and neither game asks for anything
  // meanwhile.
  clock.Advance(121);
  EXPECT_EQ(Seen(1)["inviter"], "") << "Ann's game no longer runs";
}

// The earlier game was offline, and only now reports that its old squad has ended.
TEST_F(SquadsTest, AnEarlierGameDoesntEndTheHostsNewSquad) {
  for (const char* name : {"Ann", "Bob"}) friends.push_back(Player(name));
  // Index 2 is a second game with Ann's identity here, not Cid.
  friends.push_back(NewGame("tablet").SignIn("identity of Ann", "tablet"));
  Invite(2, 1);
  Accept(1, friends[2].id);
  // Both of Ann's games send the same request to end the squad. From the earlier game it must
  // change nothing, from the one that invited Bob it must work.
  End(0);
  EXPECT_TRUE(HasGuests(2));
  End(2);
  EXPECT_FALSE(HasGuests(2));
}

}
