// One player with two complete games: leaves a match running in Ann's process, and continues in Bob's.
#include "engine/storage/secrets.h"
#include "game/match/rules/room_menu.h"
#include "tests/app/menu/squad_games.h"

namespace {

class TwoDevicesTest : public SquadGames {
 protected:
  TwoDevicesTest() { Secrets::Set("game services", "one player"); }
};

TEST_F(TwoDevicesTest, AMatchLeftRunningElsewhereDoesntDisconnectThePlayer) {
  isAnn ? EnterMenu() : Play(13.5f);
  for (const char* button : {"btnBattle", "btnStart"}) {
    if (isAnn) Press(button);
    Play(4);
  }
  Play(4);
  ASSERT_EQ(Find<kv_RoomMenu>() != nullptr, isAnn);

  if (isBob) Scenes::Load("MainScene");
  for (int seconds = 0; seconds < 60; ++seconds) {
    if (isAnn && CanPress("btnReconnect")) Press("btnReconnect");  // someone else uses the older game
    Play(1);
  }
  EXPECT_EQ(Rooms::InLobby(), isBob);
  EXPECT_EQ(CanPress("btnQuit"), isAnn);
  if (isAnn) Press("btnQuit");
  EXPECT_EQ(Application::HasQuit(), isAnn);
}

}
