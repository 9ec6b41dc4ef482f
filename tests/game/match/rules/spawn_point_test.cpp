/*
 * Checks where a match places players, bots and monsters. The tests enter a game mode, add or move
 * spawn points and fighters, and then ask GetSpawn for a place in one of the match's lists. One
 * answer says little when several points are possible, so the question is asked 50 times, and the
 * test looks at whether a point is chosen at all. Points lie at x = 0 and x = 50, far enough apart
 * that the x coordinate alone tells which one was taken.
 */
#include "game/match/rules/spawn_point.h"

#include "game/match/player/player_settings.h"
#include "tests/game/match/arena_test.h"
#include "tests/support/log_lines.h"

namespace {

TEST_F(ArenaTest, PlayersSpawnNearAPointOfTheirTeam) {
  Enter(GameMode::TDM);
  match->DeltaSpawnPoint.front()->SetPose({5, 2, 7}, Euler({0, 90, 0}));
  for (int i = 0; i < 50; ++i) {
    const auto place = match->GetSpawn(match->DeltaSpawnPoint);
    // Places may stray up to 0.4 m sideways from the point but must keep its height, or players
    // would start in the ground or in the air.
    EXPECT_EQ(place.position.y, 2);
    EXPECT_LE(Distance(place.position, {5, 2, 7}), 0.4f);
  }
  match->SpawnPlayer(Team::Delta);
  ASSERT_TRUE(match->OurPlayer);
  EXPECT_NEAR(match->OurPlayer->EulerAngles().y, 90, 0.1f);
  const auto first = match->OurPlayer;
  match->SpawnPlayer(Team::Recon);
  PlayFrame();
  // The reference turns false once its object is gone, so this shows that a second spawn replaces
  // the first player. The frame before it lets the removal take effect.
  EXPECT_FALSE(first);
  EXPECT_EQ(PlayerProperties::GetPlayerTeam(Rooms::LocalPlayer()), Team::Recon);

  LogLines lines(Log::Kind::Warning);
  // Without points, the match falls back to its own position and writes a single warning.
  EXPECT_EQ(match->GetSpawn({}).position, match->Owner().Position());
  EXPECT_EQ(lines.With("spawn point").size(), 1u);
}

TEST_F(ArenaTest, PlayersSpawnAwayFromOthersIfPossible) {
  Enter(GameMode::FFA);
  SceneObject& other = CreateHidden("point");
  other.SetPosition({50, 0, 0});
  other.Add<kv_SpawnPoint>();
  other.SetActive(true);
  const auto come = [&](Vec3 place) {
    SceneObject& fighter = CreateHidden("fighter");
    fighter.SetPosition(place);
    fighter.Add<kv_PlayerSettings>().IsAI = true;
    fighter.SetActive(true);
  };
  const auto comesTo = [&] { return match->GetSpawn(match->AllSpawnPoints).position.x > 40 ? 50 : 0; };
  // 8 m from the first point counts as nearby, so all 50 players must take the other one.
  come({8, 0, 0});
  for (int i = 0; i < 50; ++i) EXPECT_EQ(comesTo(), 50);
  come({50, 0, 0});  // both points have someone nearby, but one is still free
  for (int i = 0; i < 50; ++i) EXPECT_EQ(comesTo(), 0);
  come({0, 0, 0});  // both points are occupied, but the player must spawn somewhere
  EXPECT_NE(match->GetSpawn(match->AllSpawnPoints).position, match->Owner().Position());
}

// A team's spawn points are close together. If teammates kept players away from their own points, those who
// spawn at the same time would choose the same one of the others.
TEST_F(ArenaTest, OnlyEnemiesKeepPlayersAwayFromASpawnPoint) {
  Enter(GameMode::TDM);
  SceneObject& other = CreateHidden("point");
  other.SetPosition({50, 0, 0});
  other.Add<kv_SpawnPoint>().m_Team = Team::Delta;
  other.SetActive(true);
  SceneObject& fighter = CreateHidden("fighter");
  fighter.SetPosition({3, 0, 0});
  fighter.Add<NetworkView>();
  fighter.Add<kv_PlayerSettings>().IsAI = true;
  auto& sync = fighter.Add<kv_AISync>();
  sync.IsAI = true;
  fighter.SetActive(true);
  for (const Team team : {Team::Delta, Team::Recon}) {
    sync.SetTeam(team);
    int near = 0;
    // Each comparison adds 0 or 1, so this counts the players who came to the first point, 3 m
    // from the fighter.
    for (int i = 0; i < 50; ++i) near += match->GetSpawn(match->DeltaSpawnPoint).position.x < 40;
    EXPECT_EQ(near > 0, team == Team::Delta);
  }
}

TEST_F(ArenaTest, MonstersAppearNextToPlayersButNotInsideOthers) {
  Enter(GameMode::GV);
  SceneObject& other = CreateHidden("point");
  other.SetPosition({50, 0, 0});
  other.Add<kv_SpawnPoint>().m_Team = Team::Morkins;
  other.SetActive(true);
  SceneObject& fighter = CreateHidden("fighter");
  fighter.Add<kv_PlayerSettings>().IsAI = true;
  fighter.SetActive(true);
  // At 3 m from the fighter the first point can still be chosen, but at 0.5 m the monster would
  // stand inside it.
  for (const float distance : {3.0f, 0.5f}) {
    fighter.SetPosition({distance, 0, 0});
    int near = 0;
    for (int i = 0; i < 50; ++i) near += match->GetSpawn(match->MorkinSpawnPoint).position.x < 40;
    EXPECT_EQ(near > 0, distance == 3) << distance;
  }
}

}
