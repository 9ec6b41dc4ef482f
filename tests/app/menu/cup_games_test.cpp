// Two complete games in a tournament on the same server. They play a match together, appear in the same
// ranking, and receive their prizes.
#include "game/account/tournament/game_on_api.h"
#include "game/framework/rooms/player_properties.h"
#include "game/framework/texts/localization_text.h"
#include "game/match/rules/room_menu.h"
#include "game/match/rules/round_time.h"
#include "game/menu/parts/your_reward.h"
#include "game/menu/squad/own_game.h"
#include "game/menu/tournament/leaderboards_tournament.h"
#include "game/menu/tournament/tournament_popups.h"
#include "game/widgets/tournament_badge.h"
#include "services/panels/panel.h"
#include "tests/app/menu/squad_games.h"

namespace {

class CupGamesTest : public SquadGames {
 protected:
  void GoOver() {
    EnterMenu();
    Progress().CurrentLevel = 2;
    PressWithin(2, "GameModeActiveButton");
    PressWithin(25, "cup_ok");
  }
  // Runs both games for this time. If `presses` is set, this game presses the button as soon as possible.
  void PressWithin(float seconds, const std::string& name, bool presses = true) {
    for (float passed = 0; passed < seconds; passed += 0.5f) {
      if (presses && CanPress(name)) Press(name), presses = false;
      Play(0.5f);
    }
    EXPECT_FALSE(presses) << name << " can't be pressed in time";
  }
  // Plays a match that ends immediately, with this score.
  void Score(int points) {
    PlayerProperties::PostScore(Rooms::LocalPlayer(), points);
    Play(1);
    auto& menu = *Find<kv_RoomMenu>();
    menu.RoundTime()->FinishRoundNow();
    Play(3);
    menu.LeftOfRoom();
    Play(3);
    menu.FadeOut(true);
    Play(20);
    if (Panel::Top()) Panel::Top()->Decline();  // an offer
  }
  // Returns the ranking, such as "1: 120, 2: 60".
  static std::string Board() {
    std::string all;
    for (const auto& row : Find<LeaderboardsTournamentView>()->LeaderboardItems.Shown())
      all += (all.empty() ? "" : ", ") + row->badge->leaderboardRank1_100Text->text + ": " +
             row->badge->tournamentScore->text;
    return all;
  }
};

TEST_F(CupGamesTest, TwoPlayersMeetAndGetThePrizesForTheirPlaces) {
  GoOver();
  PressWithin(2, "btnBattle");
  WorsenBobsLine(1, 0);          // so slow that neither of them finds the other's room in time
  PressWithin(45, "cup_fight");  // at the same moment
  WorsenBobsLine(0, 0);
  ASSERT_TRUE(Find<kv_RoomMenu>());
  EXPECT_EQ(Rooms::Players().size(), 2u);
  Score(isAnn ? 120 : 60);

  PressWithin(3, "btnLeaderboard");
  EXPECT_EQ(Board(), "1: 120, 2: 60");
  clock.Advance(4 * 86400);
  Scenes::Load("MainScene");
  PressWithin(30, "ClaimButton");
  EXPECT_TRUE(Find<PopupYourRewardView>());
}

// Ann's connection breaks while she returns to the career mode. She presses the buttons so quickly that the
// menu is opened again after she has created a squad.
TEST_F(CupGamesTest, CreatingASquadBeforeTheMenuIsReadyTrapsNobody) {
  GoOver();
  if (isAnn) Press("btnCareer");
  if (isAnn) LoseLine();
  Play(0.1f);
  PressWithin(0.5f, "btnReconnect", isAnn);
  PressWithin(0.5f, "btnBattle", isAnn);
  Play(10);
  EXPECT_TRUE(Find<MainSceneConnection>()->IsIdle());
}

TEST_F(CupGamesTest, PlayersOnTheSameMapMeetAndMonstersAreForTheCareer) {
  GoOver();
  Find<MainSceneConnection>()->OwnGame(4, GameMode::GV);
  Play(0.5f);
  ASSERT_TRUE(Panel::Top());
  Panel::Top()->Choose(0);
  PressWithin(2, "btnOwnGame");
  EXPECT_EQ(Find<OwnGameView>()->lobbyButtonLocTextUI->LocalizationKey(), "menu_battle")
      << "there is no squad";
  std::string& service = GameOnAPI::Instance()->host;
  const std::string address = std::exchange(service, "http://127.0.0.1:9");  // the service can't be reached
  for (const bool isHisTurn : {isAnn, !isAnn}) PressWithin(4, "btnStart", isHisTurn);
  service = address;
  Play(6);
  EXPECT_EQ(Rooms::Players().size(), 2u);
  EXPECT_NE(GameOnAPI::currentMatchId, "") << "the points count";
}

TEST_F(CupGamesTest, PlayersWhoChooseDifferentModesDontMeet) {
  GoOver();
  WorsenBobsLine(1, 0);  // neither knows the other's room
  Find<MainSceneConnection>()->OwnGame(2, isAnn ? GameMode::FFA : GameMode::TDM);
  Play(6);
  ASSERT_TRUE(Rooms::InRoom());
  EXPECT_EQ(Property<std::string>(Rooms::Room()->properties, PropiertiesKeys::GameModeKey),
            isAnn ? "FFA" : "TDM");
}

TEST_F(CupGamesTest, PlayersWithoutOpponentsAreTold) {
  GoOver();
  PressWithin(2, "btnBattle", isAnn);
  PressWithin(80, "cup_fight", isAnn);
  EXPECT_EQ(Rooms::InRoom(), isAnn);
  Play(25);
  EXPECT_FALSE(Rooms::InRoom());
  EXPECT_EQ(Find<PopupPlayersNotFoundView>() != nullptr, isAnn);
}

}
