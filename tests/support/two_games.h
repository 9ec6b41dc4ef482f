// Two whole games in one test, each in a process of its own: Ann's, which keeps the room service, and Bob's.
// The test's body runs in both, and they play frame by frame in turn.
//
//   TEST_F(ArenaTest, BobHearsAnnsShot) {       // class ArenaTest : public TwoGames
//     MeetInRoom();                             // Ann is the master
//     if (isAnn) Rooms::LoadLevel("Dock");
//     Play(0.1f);
//     if (isAnn) Find<kv_Gun>()->Fire();        // what only Ann does
//     Play(0.1f);
//     EXPECT_EQ(shots, 1);                      // must hold in both games
//   }
//
// A failure in either game fails the test and says whose it was. Both must come through the same calls of
// Play: who ends early or plays on alone fails too.
#pragma once

#include "services/rooms/client.h"
#include "services/rooms/server.h"
#include "tests/support/test_folder.h"
#include "tests/support/world_test.h"

// Bob's process. It begins before anything else of the test and ends after everything else.
class SecondProcess {
 public:
  bool isAnn = true, isBob = false;

 protected:
  class Line;  // between the two games
  SecondProcess();
  ~SecondProcess();
  std::shared_ptr<Line> line_;
  const TestFolder shared_;  // by both

 private:
  int bob_ = 0;
  std::optional<testing::ScopedTrace> whose_;  // stands in every failure
};

class TwoGames : public SecondProcess, public WorldTest {
 protected:
  TwoGames();
  ~TwoGames() override;

  // What one does in a frame reaches the other in his next. Tap and its like play frames of one game only,
  // while the other waits.
  void Play(float seconds);

  // From now on Bob's messages take so long, and this share of them is lost on the way.
  void WorsenBobsLine(float seconds, float lost);

  static void LoseLine();  // this game's: both ends take the other for gone

  void AskAtDoor(RoomDoor door);  // in Ann's game: who comes into which room

  void EnterLobby();
  void MeetInRoom(const RoomOptions& options = {});  // enters the lobby first when needed

 private:
  struct ServiceForBob;
  struct LinksToAnn;
  void GiveTurn();
  void AwaitTurn();
  std::unique_ptr<ServiceForBob> service_;  // in Ann's game
  std::shared_ptr<LinksToAnn> links_;       // in Bob's
};
