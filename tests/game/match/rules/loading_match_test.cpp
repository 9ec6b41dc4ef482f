/*
 * Checks how long the loading screen waits before a match and who ends the wait. The fixture puts
 * two clients into a room that is marked as waiting, and each test shows the screen, plays time in
 * steps around a limit, and reads the room's properties or the text that the screen's two
 * callbacks have added to told.
 */
#include "game/match/rules/loading_match.h"

#include "engine/ui/text.h"
#include "game/menu/hub/main_scene_connection.h"
#include "tests/game/match/room_test.h"

namespace {

class LoadingMatchTest : public RoomTest {
 protected:
  LoadingMatchTest() {
    screen.countdown = &screen.Owner().AddChild("countdown").Add<class Text>();
    screen.OnBeforeHide = [this] { told += "soon "; };
    screen.OnHide = [this] { told += "gone"; };
  }
  // With asMaster false, the other client is the master and has to end the wait.
  void Meet(bool asMaster) { MeetInRoom(asMaster, {{Keys::Waiting, true}, {Keys::MatchLobby, true}}); }
  static bool IsWaiting() { return Property<bool>(OfRoom(), Keys::Waiting); }

  LoadingMatch& screen = CreateHidden("LoadingMatch").Add<LoadingMatch>();
  std::string told;
};

TEST_F(LoadingMatchTest, TheMasterStartsTheMatchAfterFiveSeconds) {
  Meet(true);
  screen.ShowLoading();  // in training, this takes 2 s and then 3 s more
  Play(1.5f);
  EXPECT_EQ(screen.countdown->text, "00:00:00");
  // This makes 4.9 s in all, just before the limit, and the next step 5.1 s, just after it.
  Play(3.4f);
  EXPECT_TRUE(IsWaiting());
  Play(0.2f);
  EXPECT_FALSE(IsWaiting());
  EXPECT_EQ(told, "soon ");
  Play(1);
  // OnHide follows OnBeforeHide with a delay, so told shows both that they ran and in which order.
  EXPECT_EQ(told, "soon gone");
  EXPECT_FALSE(screen.Owner().ActiveSelf());
}

TEST_F(LoadingMatchTest, OtherPlayersWaitForTheMaster) {
  Meet(false);
  Profile()->Progress.TrainingCompleted = true;  // other players wait up to 20 s
  screen.ShowLoading();
  Play(5);
  EXPECT_EQ(told, "");
  // After only 5 of the 20 s, the master's change of the property alone must end the wait.
  other.session.SetRoomProperties({{Keys::Waiting, false}});
  Play(2.2f);
  EXPECT_EQ(told, "soon gone");
}

TEST_F(LoadingMatchTest, ATournamentMatchWaitsNinetySecondsForAnOpponent) {
  Meet(true);
  Profile()->Tournament.currentTournament = "cup";
  screen.ShowLoading();
  Play(29);
  EXPECT_EQ(told, "");
  // With an opponent in the room, the screen closes between 29 and 31.5 s.
  Play(2.5f);
  EXPECT_EQ(told, "soon gone");

  other.session.Leave();
  told.clear();
  screen.ShowLoading();
  Play(89);
  EXPECT_FALSE(MainSceneConnection::playersNotFound);
  // After 92 s without an opponent the search has failed. Neither callback may run then, because
  // no match begins.
  Play(3);
  EXPECT_TRUE(MainSceneConnection::playersNotFound);
  EXPECT_EQ(told, "");
}

}
