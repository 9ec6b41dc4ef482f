/*
 * Checks the lists of players that kv_RoomMenu rebuilds while a match runs: their order, their
 * size in team modes, the memory they use, and the recently met players saved from them. The tests
 * change player properties or teams, play a frame so that the menu sees the change, and then read
 * its public lists.
 */
#include "game/match/rules/room_menu.h"

#include "tests/game/match/arena_test.h"
#include "tests/support/allocations.h"

namespace {

std::string NamesIn(const kv_RoomMenu::PlayerList& list) {
  std::string names;
  for (const PlayerPtr& player : list) names += player->nickname + " ";
  return names;
}

void Score(const PlayerPtr& player, int score, int kills, int deaths) {
  using Keys = PropiertiesKeys;
  player->SetProperties({{Keys::ScoreKey, score}, {Keys::KillsKey, kills}, {Keys::DeathsKey, deaths}});
}

TEST_F(ArenaTest, PlayersAreSortedByScoreThenByWhenTheyJoined) {
  Enter(GameMode::FFA);
  // Bots appear in the same list as players and would disturb the expected order.
  match->SetMaxBotCount(0);
  for (const char* name : {"a", "b", "c", "d"}) Join(name);
  const auto& players = Rooms::Players();
  for (const PlayerPtr& player : players) SetTeam(player, Team::All);
  // The score decides first, then more kills, then fewer deaths. So d leads with 11 points, b
  // follows with 2 kills and a with 2 deaths. Ann and c are equal in all three, and Ann joined
  // first.
  Score(players[0], 10, 1, 3);
  Score(players[1], 10, 1, 2);
  Score(players[2], 10, 2, 9);
  Score(players[3], 10, 1, 3);
  Score(players[4], 11, 0, 0);
  PlayFrame();
  EXPECT_EQ(NamesIn(menu->Playerlist), "d b a Ann c ");
}

// If a team has more players than places, it loses its bots, but no players.
TEST_F(ArenaTest, ATeamHasNoMoreMembersThanPlaces) {
  Enter(GameMode::TDM);
  match->SetMaxBotCount(2);
  for (const char* name : {"a", "b", "c", "d"}) Join(name);
  // Four guests have taken the places of both bots, so the limit is set again to get two new ones.
  EXPECT_EQ(match->botCount(), 0);
  match->SetMaxBotCount(2);
  ASSERT_EQ(match->botCount(), 2);
  for (const PlayerPtr& player : Rooms::Players()) SetTeam(player, Team::Delta);
  PlayFrame();
  EXPECT_EQ(BotsOf(Team::Delta), 0);
  // The list still has five players and the bot that is leaving; the next frame shows it without
  // the bot.
  EXPECT_EQ(menu->Playerlist1.size(), 6u);
  PlayFrame();
  EXPECT_EQ(menu->Playerlist1.size(), 5u);
  EXPECT_EQ(menu->Playerlist2.size(), 1u);
  Play(1);
  EXPECT_EQ(BotsOf(Team::Recon), 1);
  Rooms::SetRoomProperties({{Keys::Team1Score, 30}, {Keys::Team2Score, 20}});
  PlayFrame();
  EXPECT_EQ(menu->Team_1_Score, 30);
  SetTeam(Rooms::LocalPlayer(), Team::Recon);
  // The first score is that of the local player's own team, so it changes from Delta's 30 to
  // Recon's 20 when the player changes sides.
  PlayFrame();
  EXPECT_EQ(menu->Team_1_Score, 20);
}

TEST_F(ArenaTest, UpdatingTheListsAllocatesNoMemory) {
  Enter(GameMode::FFA);
  SetTeam(Rooms::LocalPlayer(), Team::All);
  match->SpawnBots();
  // The lists may grow while they fill for the first time; only later frames must do without new
  // memory.
  Play(0.1f);
  ASSERT_EQ(menu->Playerlist.size(), 8u);
  menu->SetEnabled(false);
  // Other parts of a frame may allocate too, so a frame without the menu gives the number to
  // compare with.
  const long without = AllocationsOf(PlayFrame);
  menu->SetEnabled(true);
  EXPECT_EQ(AllocationsOf(PlayFrame), without);
}

TEST_F(ArenaTest, TheLatestPlayersMetAreSaved) {
  Enter(GameMode::FFA);
  for (const char* name : {"a", "b", "c"}) Join(name);
  for (const PlayerPtr& player : Rooms::Players())
    player->SetProperties({{Keys::PlayFabIdKey, "id of " + player->nickname}});
  Play(0.1f);

  PlayerSettingsData profile;
  auto& known = profile.Progress.RecentPlayers;
  known.push_back({"a", "id of a"});  // the player already knows this one
  for (int i = 0; i < 23; ++i) known.push_back({"old", ToText(i)});
  menu->ApplyRecentPlayers(profile);
  // The 24 known players lose the old entry of "a" and gain a, b and c, which makes 26. Only 25
  // are kept, so the oldest, "0", is dropped and "1" comes first. The local player isn't added.
  ASSERT_EQ(known.size(), 25u);
  EXPECT_EQ(known[0].PlayFabId, "1");
  EXPECT_EQ(known[22].Name + known[23].Name + known[24].Name, "abc");
}

}
