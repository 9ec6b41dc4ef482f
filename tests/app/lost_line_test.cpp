// Two whole games, of which one loses his line between a match and the next one.
#include "game/match/room_menu.h"
#include "game/menu/squad/lobby_popups.h"
#include "tests/app/squad_games.h"

namespace {

class LostLineTest : public SquadGames {
 protected:
  static bool Fights() {
    const auto* match = Find<kv_RoomMenu>();
    return match && !match->IsFinish && Rooms::InRoom();
  }
  // As somebody who wants nothing but the next match. The other's game goes on meanwhile.
  void FightOn(float seconds) {
    for (float passed = 0; passed < seconds; ++passed) {
      if (!Fights()) PressOn();
      Play(1);
    }
  }
  static void PressOn() {
    for (const char* button : {"btnReconnect", "btnOk", "btnStart", "btnBattle"}) {
      if (CanPress(button)) return Press(button);
    }
    PopupManager::Instance()->CloseCurrentPopup();  // an offer
  }
  void MeetInSquad() {
    EnterMenu();
    InviteBob();
    if (isBob) Press("btnAccept");
    Play(4);
    ASSERT_EQ(Rooms::Players().size(), 2u);
  }
};

TEST_F(LostLineTest, WhoeverLedNobodyIsNotToldThatHisSquadIsClosedToHim) {
  EnterMenu();
  if (isAnn) Press("btnBattle");
  Play(2);
  ASSERT_EQ(CanPress("btnStart"), isAnn);
  if (isAnn) LoseLine();
  Play(0.5f);
  if (isAnn) Press("btnReconnect");
  Play(5);
  EXPECT_FALSE(Find<PopupMatchCanceledView>());
  FightOn(12);
  EXPECT_TRUE(Fights());
}

TEST_F(LostLineTest, AHostAndHisGuestFindTheirNextMatchesFromTheSquadsPage) {
  MeetInSquad();
  if (isAnn) LoseLine();
  FightOn(25);
  EXPECT_TRUE(Fights());
}

}
