// Runs two complete games in one test, each in its own process: Ann's, which hosts the room service, and
// Bob's. Both run the test's body, and take turns frame by frame.
//
//   TEST_F(ArenaTest, BobHearsAnnsShot) {       // class ArenaTest : public TwoGames
//     MeetInRoom();                             // Ann is the master
//     if (isAnn) Rooms::LoadLevel("Dock");
//     Play(0.1f);
//     if (isAnn) Find<kv_Gun>()->Fire();        // only Ann does this
//     Play(0.1f);
//     EXPECT_EQ(shots, 1);                      // must be true in both games
//   }
//
// A failure in either game fails the test, and names the game. Both games must make the same calls of Play:
// the test also fails if one ends early or plays longer.
#pragma once

#include "services/rooms/client.h"
#include "services/rooms/server.h"
#include "tests/support/test_folder.h"
#include "tests/support/world_test.h"

// Bob's process. It starts before everything else in the test, and ends last.
class SecondProcess {
 public:
  bool isAnn = true, isBob = false;

 protected:
  class Line;  // connects the two games
  SecondProcess();
  ~SecondProcess();
  std::shared_ptr<Line> line_;
  const TestFolder shared_;  // used by both

 private:
  int bob_ = 0;
  std::optional<testing::ScopedTrace> whose_;  // names the game in every failure
};

class TwoGames : public SecondProcess, public WorldTest {
 protected:
  TwoGames();
  ~TwoGames() override;

  // What one game does in a frame reaches the other in its next frame. Tap and similar functions play frames
  // of one game only, while the other waits.
  void Play(float seconds);

  // From now on, delays Bob's messages by `seconds`, and loses the share `lost` of them.
  void WorsenBobsLine(float seconds, float lost);

  static void LoseLine();  // cuts this game's connection, so that both sides lose each other

  void SetRoomAccess(RoomAccess access);  // in Ann's game: decides who may join which room

  void EnterLobby();
  void MeetInRoom(const RoomOptions& options = {});  // enters the lobby first if necessary

 private:
  struct ServiceForBob;
  struct LinksToAnn;
  void GiveTurn();
  void AwaitTurn();
  std::unique_ptr<ServiceForBob> service_;  // only in Ann's game
  std::shared_ptr<LinksToAnn> links_;       // only in Bob's game
};
