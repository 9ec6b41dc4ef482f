/*
 * Checks how scores, kills and deaths are written to the properties of players and rooms, and how
 * kv_SettingPropiertis sets them up on joining. The fixture uses an offline room, so no service or
 * second client is needed: a test enters the room, posts values for the local player and reads
 * both tables back.
 */
#include "engine/scene/find.h"
#include "engine/scene/frame.h"
#include "game/framework/rooms/player_properties.h"
#include "game/match/rules/setting_propiertis.h"
#include "game/menu/hub/main_scene_connection.h"
#include "services/rooms/client.h"
#include "tests/game/account/account_test.h"
#include "tests/services/rooms/bare_clients.h"

namespace {

using Keys = PropiertiesKeys;

class PropertiesTest : public AccountTest {
 protected:
  PropertiesTest() {
    Rooms::SetOffline(true);
    // Offline rooms also report their events through Receive, so Enter has to play some time after
    // creating the room.
    Frame::At(Phase::Messages, Rooms::Receive);
  }
  void Enter(const Properties& properties) {
    ASSERT_TRUE(Rooms::Create("room", {8, properties, {}}));
    Play(0.1f);
  }
  static PlayerPtr Me() { return Rooms::LocalPlayer(); }
  // A score that the room doesn't have yet reads as "none", which tells it apart from a score of
  // 0.
  static std::string TeamScores() {
    const auto& room = Rooms::Room()->properties;
    return TextOf(room.Get(Keys::Team1Score)) + " " + TextOf(room.Get(Keys::Team2Score));
  }
};

TEST_F(PropertiesTest, ATeamsScoreChangesWithItsPlayersScores) {
  struct Case {
    const char *mode, *team;
    int before, added;
    const char* after;  // the player's score, then the scores of both teams
  };
  // In the first case, 10 + 5 gives the player 15, and Delta's 100 becomes 105. In TDM and GV the
  // points also go to the player's team; in FFA and CTF both teams stay at 100.
  const Case cases[] = {
      {"TDM", "Delta", 10, 5, "15 105 100"}, {"TDM", "Recon", 10, 5, "15 100 105"},
      {"TDM", "Delta", 3, -20, "0 97 100"},  // the team only loses points that the player had
      {"GV", "Players", 0, 7, "7 107 100"},  {"GV", "Recon", 0, 7, "7 100 107"},
      {"FFA", "All", 10, 5, "15 100 100"},   {"CTF", "Delta", 10, 5, "15 100 100"},
  };
  Enter({{Keys::Team1Score, 0}, {Keys::Team2Score, 0}});
  for (const Case& one : cases) {
    SCOPED_TRACE(std::string(one.mode) + " " + one.team + " " + ToText(one.added));
    // The cases share one room, so each of them sets the mode and both scores again.
    Rooms::SetRoomProperties(
        {{Keys::GameModeKey, std::string(one.mode)}, {Keys::Team1Score, 100}, {Keys::Team2Score, 100}});
    Me()->SetProperties({{Keys::TeamKey, std::string(one.team)}, {Keys::ScoreKey, one.before}});
    PlayerProperties::PostScore(Me(), one.added);
    EXPECT_EQ(ToText(PlayerProperties::GetPlayerScore(Me())) + " " + TeamScores(), one.after);
  }
}

TEST_F(PropertiesTest, AKillAndItsPointsAreSentTogether) {
  Enter({{Keys::GameModeKey, std::string("TDM")}});
  PlayerProperties::PostScore(Me(), 10, true, {{Keys::KillsKey, 4}});
  EXPECT_EQ(PlayerProperties::GetKills(Me()), 4);
  EXPECT_EQ(PlayerProperties::GetPlayerScore(Me(), true), 1);
  EXPECT_EQ(TeamScores(), "none none");  // only the setup of the match creates the teams' scores

  PlayerProperties::PostDeaths(Me(), 1, "Zed");
  // A death without a killer's name raises the count from 1 to 2 but keeps the last known killer.
  PlayerProperties::PostDeaths(Me(), 1);
  EXPECT_EQ(PlayerProperties::GetDeaths(Me()), 2);
  EXPECT_EQ(PlayerProperties::GetLastKillerName(Me()), "Zed");
  EXPECT_TRUE(PlayerProperties::PostFirstBloodValue());
  // Only the first call in a room succeeds, so no two players can both get the first blood.
  EXPECT_FALSE(PlayerProperties::PostFirstBloodValue());
}

TEST_F(PropertiesTest, JoiningResetsThePlayerButNotTheTeamScores) {
  Start();
  manager.SetStatistics("Rating", 120);
  Profile()->Progress.CurrentLevel = 7;
  MainSceneConnection::nextMatchId = 3;
  auto& setUp = Create("match").Add<kv_SettingPropiertis>();
  setUp.CTFObjects = &Create("flags");
  // The component runs a frame outside a room and must not write anything yet.
  PlayFrame();
  EXPECT_TRUE(Me()->Table().Empty());  // not in a room yet

  Enter({{Keys::GameModeKey, std::string("TDM")}});
  // Entering the room uses up the id of the next match, so it can't lead there a second time.
  EXPECT_EQ(MainSceneConnection::nextMatchId, 0);
  EXPECT_EQ(TeamScores(), "0 0");
  EXPECT_EQ(Me()->Table().Size(), 17u);
  // The expected values name their types: the rating is a 64-bit integer, the level an int and the
  // time a float.
  EXPECT_EQ(Me()->Table().Get(Keys::RatingKey), Value(std::int64_t{120}));
  EXPECT_EQ(Me()->Table().Get(Keys::LevelKey), Value(7));
  EXPECT_EQ(Me()->Table().Get(Keys::TimeKey), Value(0.0f));
  EXPECT_EQ(Me()->Table().Get(Keys::PlayFabIdKey), Value(login.playFabId));

  Rooms::SetRoomProperties({{Keys::Team1Score, 40}});
  Me()->SetProperties({{Keys::ScoreKey, 12}});
  // Runs the setup again, as for a player who joins a running match: the own score of 12 goes back
  // to 0, while Delta keeps its 40 points.
  setUp.SettingPropiertis();
  EXPECT_EQ(TeamScores(), "40 0");
  EXPECT_EQ(PlayerProperties::GetPlayerScore(Me()), 0);
  setUp.GetRoomInfo();
  // The room plays TDM, so the objects for CTF are hidden.
  EXPECT_FALSE(setUp.CTFObjects->ActiveSelf());
}

}
