/*
 * Tests how long the loading screen of a match stays and who ends it. The local game and a bare
 * second client share one service within the process, and either of them can be the master of the
 * room. The master ends the wait by clearing a property of the room, and the others follow that
 * property. Two callbacks of the screen write words to a text, which shows both whether they were
 * called and in which order.
 */
#include "game/match/loading_match.h"

#include "engine/scene/frame.h"
#include "engine/ui/text.h"
#include "game/match/main_scene_connection.h"
#include "game/match/player_properties.h"
#include "services/rooms/client.h"
#include "tests/game/backend/account_test.h"
#include "tests/services/rooms/bare_clients.h"

namespace {

using Keys = PropiertiesKeys;

class LoadingMatchTest : public AccountTest {
 protected:
  LoadingMatchTest() {
    Rooms::SetService([this] { return service.Open(); });
    Rooms::SetApplicationId(std::string(kTestApplication));
    Rooms::SetTicket("me", std::string(kGoodTicket));
    Rooms::SetPreferredRegion(Region::eu);
    // The service runs first, then the other client, then the local game, so that each can handle
    // what has arrived before it in the same frame.
    Frame::At(Phase::Messages, [this] {
      service.Run();
      other.Turn();
      Rooms::Receive();
    });
    Frame::At(Phase::Sending, Rooms::Send);
    screen.countdown = &screen.Owner().AddChild("countdown").Add<class Text>();
    screen.OnBeforeHide = [this] { told += "soon "; };
    screen.OnHide = [this] { told += "gone"; };
  }
  // One of the two makes the room, the other one joins it.
  void MeetInRoom(bool asMaster) {
    Start();
    other.Connect(service.Open());
    Rooms::Connect("1.0");
    Play(0.1f);
    const RoomOptions options{8, {{Keys::Waiting, true}, {Keys::MatchLobby, true}}, {}};
    asMaster ? Rooms::Create("room", options) : other.session.Create("room", options);
    Play(0.1f);
    asMaster ? other.session.Join("room") : Rooms::Join("room");
    Play(0.1f);
    // Both must be in the room before the screen opens, as the wait depends on the other player.
    ASSERT_EQ(Rooms::Players().size(), 2u);
  }
  static bool IsWaiting() { return Property<bool>(Rooms::Room()->properties, Keys::Waiting); }

  LocalTransport service{clock};
  BareClient other{clock, "other"};
  LoadingMatch& screen = CreateHidden("LoadingMatch").Add<LoadingMatch>();
  std::string told;
};

TEST_F(LoadingMatchTest, TheMasterEndsTheWait) {
  MeetInRoom(true);
  screen.ShowLoading();  // training: 2 s, and 3 s more
  // Half a second of the first 2 s is left, which the countdown shows as zero.
  Play(1.5f);
  EXPECT_EQ(screen.countdown->text, "00:00:00");
  // This makes 4.9 s of the 5 in all, so the room must still be waiting. The next 0.2 s pass the
  // limit.
  Play(3.4f);
  EXPECT_TRUE(IsWaiting());
  Play(0.2f);
  EXPECT_FALSE(IsWaiting());
  EXPECT_EQ(told, "soon ");
  Play(1);
  EXPECT_EQ(told, "soon gone");
  EXPECT_FALSE(screen.Owner().ActiveSelf());
}

TEST_F(LoadingMatchTest, TheOthersWaitForHim) {
  MeetInRoom(false);
  Profile()->Progress.TrainingCompleted = true;  // 20 s
  screen.ShowLoading();
  Play(5);
  EXPECT_EQ(told, "");
  // Only 5 of the 20 s have passed. The change made by the master ends the wait early.
  other.session.SetRoomProperties({{Keys::Waiting, false}});
  Play(2.2f);
  EXPECT_EQ(told, "soon gone");
}

TEST_F(LoadingMatchTest, ATournamentNeedsAnOpponent) {
  MeetInRoom(true);
  Profile()->Tournament.currentTournament = "cup";
  screen.ShowLoading();
  // With an opponent present, the screen closes between 29 and 31.5 s.
  Play(29);
  EXPECT_EQ(told, "");
  Play(2.5f);
  EXPECT_EQ(told, "soon gone");

  // Now nobody else is in the room. The search is given up between 89 and 92 s, and neither
  // callback is called.
  other.session.Leave();
  told.clear();
  screen.ShowLoading();
  Play(89);
  EXPECT_FALSE(MainSceneConnection::playersNotFound);
  Play(3);
  EXPECT_TRUE(MainSceneConnection::playersNotFound);
  EXPECT_EQ(told, "");
}

}
