/*
 * Checks what the menu tells about another player, and whether their match can be joined, from the
 * online status and the lobby's list of rooms.
 */
#include "game/menu/parts/whereabouts.h"

#include "tests/game/menu/hub/menu_test.h"

namespace {

class WhereaboutsTest : public MenuTest {
 protected:
  // Puts the other player into a room that is listed in the lobby.
  const RoomInfo* Room(const Properties& properties, int maximum = 8) {
    RoomOptions options{maximum, properties, {}};
    for (const auto& [key, value] : properties) options.lobbyKeys.push_back(key);
    // Counting up gives each room its own name, so a room from an earlier case can't be mistaken
    // for the new one.
    status = {true, "PellinorRoom 1_" + std::to_string(++rooms_), {}};
    InviteOther(&options, status.room);
    Play(1);  // the lobby's list is only updated from time to time
    return RoomOf(status);
  }
  PlayFabLogin::UserOnlineStatusInfo status;

 private:
  int rooms_ = 0;
};

TEST_F(WhereaboutsTest, TheRoomListShowsWhereAPlayerIs) {
  OpenMenu();
  EXPECT_EQ(WhereaboutsOf({}), Whereabouts::Offline);
  EXPECT_EQ(WhereaboutsOf({true, "", {}}), Whereabouts::Online);
  // The status may name a room which the list lacks. The player then counts as online only.
  EXPECT_EQ(WhereaboutsOf({true, "one that has closed", {}}), Whereabouts::Online);
  struct Case {
    Properties properties;
    Whereabouts where;
  };
  // The last room doesn't say whether it is a lobby or a match, so the player is merely online.
  for (const auto& [properties, where] : {Case{{{Keys::MatchLobby, true}}, Whereabouts::InLobby},
                                          Case{{{Keys::MatchLobby, false}}, Whereabouts::InMatch},
                                          Case{{{Keys::RoomClosed, false}}, Whereabouts::Online}}) {
    ASSERT_TRUE(Room(properties));
    EXPECT_EQ(WhereaboutsOf(status), where);
    // The room is still listed, but being offline takes precedence.
    status.isOnline = false;
    EXPECT_EQ(WhereaboutsOf(status), Whereabouts::Offline);
  }
}

TEST_F(WhereaboutsTest, OnlyOpenMatchesOfTheSameModeCanBeJoined) {
  OpenMenu();
  struct Case {
    const char* what;
    Properties properties;
    int maximum;
    bool isOpen;
  };
  // The host alone fills a room with one place. This player is in no tournament, so a tournament's
  // match is of another mode.
  for (const auto& [what, properties, maximum, isOpen] :
       {Case{"an ordinary one", {{Keys::RoomClosed, false}, {Keys::Tournament, false}}, 8, true},
        Case{"a closed one", {{Keys::RoomClosed, true}}, 8, false},
        Case{"a full one", {{Keys::RoomClosed, false}}, 1, false},
        Case{"another mode's", {{Keys::Tournament, true}}, 8, false}}) {
    const RoomInfo* room = Room(properties, maximum);
    ASSERT_TRUE(room) << what;
    EXPECT_EQ(MayJoin(*room), isOpen) << what;
  }
}

}
