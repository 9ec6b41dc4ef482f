// Two complete games. One of them loses its connection before, during or after a match.
#include "content/match/maps.h"
#include "game/match/rules/room_menu.h"
#include "game/menu/squad/lobby_popups.h"
#include "services/device/remote_settings.h"
#include "tests/app/menu/squad_games.h"

namespace {

class LostLineTest : public SquadGames {
 protected:
  static bool Fights() {
    const auto* match = Find<kv_RoomMenu>();
    return match && !match->IsFinish && Rooms::InRoom();
  }
  // Plays on as someone who only wants to get into the next match. The other game runs in the meantime.
  void FightOn(float seconds) {
    for (float passed = 0; passed < seconds; ++passed) {
      if (!Fights()) PressOn();
      Play(1);
    }
  }
  static void PressOn() {
    for (const char* button : {"btnReconnect", "btnOk", "btnStart", "btnBattle", "btnClose"}) {
      if (CanPress(button)) return Press(button);
    }
  }
};

TEST_F(LostLineTest, AHostWithoutGuestsIsNotToldThatASquadHasEnded) {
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

TEST_F(LostLineTest, AGuestInvitedAgainIsNotToldThatTheSquadHasEnded) {
  EnterMenu();
  InviteBob();
  if (isBob) Press("btnAccept");
  Play(4);
  ASSERT_EQ(SquadPlaces(), "Ann Bob - -");
  if (isBob) LoseLine();
  Play(kPoll);
  if (isAnn) Press("btnInvite");
  Play(kPoll);
  if (isBob) Press("btnAccept");
  Play(6);
  EXPECT_EQ(SquadPlaces(), "Ann Bob - -");
  EXPECT_FALSE(Find<PopupMatchCanceledView>());
}

// Bob accepts an invitation while the message is open, and Ann has pressed "Next match" on the results page.
TEST_F(LostLineTest, TheMessageDoesntCoverASquadForWhichTheGameHasConnectedAgain) {
  EnterMenu();
  if (isBob) LoseLine();
  InviteBob();
  ASSERT_EQ(CanPress("btnReconnect"), isBob);
  if (isBob) Press("btnAccept");
  Play(6);
  EXPECT_EQ(SquadPlaces(), "Ann Bob - -");
  EXPECT_FALSE(CanPress("btnReconnect"));
  if (isAnn) {
    LoseLine();
    MainSceneConnection::IsDisconnected = true;
    MainSceneConnection::nextMatchId = 1;
    Scenes::Load("MainScene");
  }
  Play(6);
  EXPECT_EQ(CanPress("btnStart"), isAnn);
}

TEST_F(LostLineTest, ALostConnectionWhileLoadingIsReportedInTheMenu) {
  EnterMenu();
  if (isBob) LoseLine();
  // The last message from the host tells Bob's game to load this scene.
  if (isBob) Scenes::Load(MatchMaps()[0].scene);
  Play(10);
  EXPECT_EQ(CanPress("btnReconnect"), isBob);
  FightOn(20);
  EXPECT_TRUE(Fights());
}

// The server's date jumps by a month while Ann plays, which ends all sessions. Then she presses "Next match".
TEST_F(LostLineTest, AnEndedSessionLosesNeitherTheMatchNorTheNextSquad) {
  EnterMenu();
  if (isAnn) {
    clock.SetUtc(clock.Utc() + TimeSpan::FromHours(24 * 31));
    Own::Store().MatchEnded(50, 3, 1, true, 15);
    MainSceneConnection::nextMatchId = 1;
  }
  Play(1);
  if (isAnn) Scenes::Load("MainScene");
  Play(6);
  EXPECT_EQ(SquadPlaces(), isAnn ? "Ann - - -" : "");
  EXPECT_EQ(PlayFabManager::Instance()->GetStatistics("NumOfBattles"), isAnn);
}

// The moment when Ann, who leads the squad, loses her connection.
struct Moment {
  const char* name;
  float sinceStart;  // seconds after pressing "Start"; 0: not pressed yet
  int round = 600;   // length of the match in seconds
};

class NextMatchTest : public LostLineTest, public testing::WithParamInterface<Moment> {};

TEST_P(NextMatchTest, StartsAfterALostConnection) {
  const auto& [name, sinceStart, round] = GetParam();
  RemoteSettings::Set("LoadingMatchTime", 5);
  EnterMenu();
  Find<MainSceneConnection>()->SetRoundTime(round);
  InviteBob();
  if (isBob) Press("btnAccept");
  Play(4);
  ASSERT_EQ(Rooms::Players().size(), 2u);
  if (isAnn && sinceStart > 0) Press("btnStart");
  Play(sinceStart);
  ASSERT_EQ(Fights(), sinceStart > 0);

  if (isAnn) LoseLine();
  FightOn(20);
  EXPECT_TRUE(isAnn ? Fights() : Find<kv_RoomMenu>() != nullptr);  // Bob may be reading his results
}

INSTANTIATE_TEST_SUITE_P(Line, NextMatchTest,
                         testing::Values(Moment{"LostOnTheSquadsPage", 0},
                                         Moment{"LostOnTheWaitingPicture", 5},
                                         Moment{"LostInTheLastSeconds", 18, 12}),
                         [](const auto& info) { return std::string(info.param.name); });

}
