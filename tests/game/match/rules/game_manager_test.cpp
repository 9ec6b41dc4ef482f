/*
 * Checks how a match shares out teams, keeps its bots in step with the players, applies boosts and
 * takes a lost connection. Each test enters a mode through the ArenaTest fixture, changes players,
 * bots or stored data, and reads the outcome from the match, the player properties, the bots'
 * kv_AISync or the menu's lists. Where an object is destroyed or a client leaves, the test plays
 * some time before it checks the effect. Tests that need several matches destroy the old match
 * object themselves before they make the next one.
 */
#include "game/match/rules/game_manager.h"

#include "engine/scene/application.h"
#include "game/match/bots/new_bot.h"
#include "game/menu/hub/main_scene_connection.h"
#include "tests/game/match/arena_test.h"

namespace {

TEST_F(ArenaTest, NewPlayersJoinTheSmallerTeam) {
  Enter(GameMode::TDM);
  for (const char* name : {"a", "b", "c"}) Join(name);
  struct Case {
    Team a, b, c, expected;
  };
  // If the player counted itself, both cases would be 2 against 2, and a fixed choice for ties
  // would fail one of them.
  const Case cases[] = {{Team::Delta, Team::Delta, Team::Recon, Team::Recon},
                        {Team::Delta, Team::Recon, Team::Recon, Team::Delta}};
  const auto& players = Rooms::Players();
  for (const Case& one : cases) {
    SetTeam(players[0], one.expected);  // the player's current team doesn't count
    SetTeam(players[1], one.a), SetTeam(players[2], one.b), SetTeam(players[3], one.c);
    match->SetPlayerTeam(players[0]);
    EXPECT_EQ(PlayerProperties::GetPlayerTeam(players[0]), one.expected);
  }
}

// At the start, each game may know any part of the others' choices.
TEST_F(ArenaTest, TeamsAreEvenIfAllPlayersChooseThemAtTheSameTime) {
  Enter(GameMode::TDM);
  for (const char* name : {"a", "b", "c"}) Join(name);
  const auto& players = Rooms::Players();
  const std::array teams{Team::Delta, Team::Recon, Team::Delta, Team::Recon};
  ASSERT_EQ(players.size(), teams.size());
  // Each bit of known makes one player's choice visible. With known = 5, binary 0101, player 3
  // sees two members of Delta and none of Recon; with known = 0 it sees nobody. It must choose
  // Recon both times, so the place in the list has to count as well.
  for (unsigned known = 0; known < 1u << teams.size(); ++known) {
    for (std::size_t own = 0; own < teams.size(); ++own) {
      // All teams are set again for each check, because SetPlayerTeam has just changed one of
      // them.
      for (std::size_t i = 0; i < teams.size(); ++i)
        SetTeam(players[i], i != own && (known >> i & 1) ? teams[i] : Team::None);
      match->SetPlayerTeam(players[own]);
      EXPECT_EQ(PlayerProperties::GetPlayerTeam(players[own]), teams[own]) << own << " knows " << known;
    }
  }
}

TEST_F(ArenaTest, BotsFillTheFreePlacesAndHaveUniqueNames) {
  Enter(GameMode::TDM);
  match->SpawnBots();
  EXPECT_EQ(match->botCount(), 6);
  EXPECT_EQ(BotsOf(Team::Delta), 3);
  // The bots start 3 against 3. Once the player is on Delta, a seventh bot joins Recon, which
  // makes 4 against 4.
  match->SpawnPlayer(Team::Delta);
  Play(0.1f);
  EXPECT_EQ(BotsOf(Team::Recon), 4);  // the last place goes to the other team
  EXPECT_EQ(BotsOf(Team::Delta), 3);
  const auto names = BotNames();
  // All names differ, although the list of bots only has three.
  EXPECT_EQ(std::set(names.begin(), names.end()).size(), 7u);

  match->SetMaxBotCount(3);
  EXPECT_EQ(match->botCount(), 2);
  // Forbidding bots also removes those already in the match; the check gives their objects a frame
  // to go.
  match->SetBotCanSpawn(false);
  PlayFrame();
  EXPECT_EQ(FindAll<kv_AISync>().size(), 0u);
}

TEST_F(ArenaTest, ABotRespawnsWithItsResults) {
  Enter(GameMode::FFA);
  match->SetMaxBotCount(3);
  const auto before = BotNames();
  const Ref<SceneObject> bot = match->Bots().front();
  const std::string name = bot->name;
  auto& sync = *bot->Get<kv_AISync>();
  sync.kills = 5, sync.score = 40, sync.deaths = 2;
  // These are copies, because the respawn destroys the old bot and sync with it.
  const std::string sign = sync.killSignKey, color = sync.killSignColorKey;
  EXPECT_TRUE(sign.starts_with("image_killsign_"));

  const auto again = match->RespawnBot(bot);
  PlayFrame();
  // The reference turns empty when its object is destroyed, so the old bot doesn't stay beside the
  // new one.
  EXPECT_FALSE(bot);
  const auto& reborn = *again->Get<kv_AISync>();
  EXPECT_EQ(reborn.aiName, name);
  EXPECT_EQ(ToText(reborn.kills) + " " + ToText(reborn.score) + " " + ToText(reborn.deaths), "5 40 2");
  EXPECT_EQ(reborn.killSignKey + reborn.killSignColorKey, sign + color);
  EXPECT_EQ(BotNames(), before);
  EXPECT_EQ(Store().BotSettings().Bots[0].Name, "Ashen");
}

TEST_F(ArenaTest, BotsAreReplacedByPlayersAndReplaceThem) {
  Enter(GameMode::TDM);
  SetTeam(Rooms::LocalPlayer(), Team::Delta);
  match->SpawnBots();
  // Drops the messages about the bots' own arrival, so that the feed only shows the exchange.
  feed.clear();
  BareClient& bob = Join("bob");
  // Only Delta has a player so far, so Bob goes to Recon and one of its bots leaves. The feed
  // names the bot that left before the player who joined.
  EXPECT_EQ(PlayerProperties::GetPlayerTeam(Rooms::Players()[1]), Team::Recon);
  EXPECT_EQ(BotsOf(Team::Recon), 2);
  ASSERT_EQ(feed.size(), 2u);
  EXPECT_TRUE(feed[0].ends_with(" title_game_left Recon"));
  EXPECT_EQ(feed[1], "bob gp_title_joined Recon");

  bob.session.Leave();
  // The free place waits about two seconds for another player: after 1.9 s it is still empty,
  // after 2.1 s a bot has it.
  Play(1.9f);
  EXPECT_EQ(BotsOf(Team::Recon), 2);
  Play(0.2f);
  EXPECT_EQ(BotsOf(Team::Recon), 3);
}

// Hits and kills refer to players by name.
TEST_F(ArenaTest, ABotWithANewPlayersNameIsRenamed) {
  for (const GameMode mode : {GameMode::FFA, GameMode::GV}) {
    SCOPED_TRACE(EnumName(mode));
    Enter(mode);
    const Team side = mode == GameMode::GV ? Team::Morkins : Team::All;
    for (const char* name : {"Max", "Rex"})
      match->SpawnBot({.team = side, .name = name, .score = 40, .morkinLevel = 2});
    Join("Rex");
    EXPECT_EQ(match->botCount(),
              mode == GameMode::GV ? 2 : 1);  // one bot makes room for the player, but monsters don't
    EXPECT_FALSE(BotNames().contains("Rex"));
    // Renaming must keep everything else, so the bot still has the score, level and team it was
    // spawned with.
    const auto& namesake = *match->Bots().back()->Get<kv_AISync>();
    EXPECT_EQ(namesake.score, 40);
    EXPECT_EQ(namesake.MorkinLevel, 2);
    EXPECT_EQ(namesake.Team(), side);
    // The next mode needs a new room and a new match, so the connection, the guest's client and
    // the match object all have to go first.
    Rooms::Disconnect();
    others.pop_back();
    Play(0.1f);
    DestroyNow(&match->Owner());
  }
}

TEST_F(ArenaTest, PlayersWhoLeaveTheMonsterModeStayInItsLists) {
  Enter(GameMode::GV);
  BareClient& bob = Join("bob");
  Rooms::Players()[1]->SetProperties({{Keys::KillsKey, 7}});
  bob.session.Leave();
  Play(0.1f);
  ASSERT_EQ(match->PlayersLeft.size(), 1u);
  const auto listed = menu->GetPlayerListByTeam(Team::Players, false);
  ASSERT_EQ(listed.size(), 1u);
  EXPECT_EQ(listed[0]->nickname + ToText(PlayerProperties::GetKills(listed[0])), "bob7");
  // The returning player must not be listed twice, once as present and once as left.
  Join("bob");
  EXPECT_EQ(menu->GetPlayerListByTeam(Team::Players, false).size(), 1u);
}

TEST_F(ArenaTest, ABoostLastsUntilItExpires) {
  Enter(GameMode::FFA);
  const double now = Store().UtcNow().UnixSeconds();
  const auto boost = std::make_shared<ItemState>("Boost");
  Profile()->Items.Set("BoostDamage", boost);
  // The timestamp is the end of the boost in Unix seconds, so one in the past means that it has
  // expired.
  boost->Timestamp = now - 60;
  EXPECT_FALSE(match->BoostDamageActivated());
  boost->Timestamp = now + 60;
  EXPECT_TRUE(match->BoostDamageActivated());
  EXPECT_FALSE(match->BoostExperienceActivated());

  // The item set above would still be active and hide what the inventory says.
  Profile()->Items.Clear();
  // One boost that is still running is enough, even if an expired one of the same kind follows it.
  const std::vector<std::pair<std::vector<int>, bool>> cases{{{-1}, false}, {{1}, true}, {{1, -1}, true}};
  for (const auto& [minutesLeft, isActive] : cases) {
    std::vector<InventoryItem> boosts;
    for (const int minutes : minutesLeft)
      boosts.push_back(
          {"boost_damage", "instance", "Boost", Store().UtcNow() + TimeSpan::FromMinutes(minutes)});
    Store().SetUserInventory(boosts);
    DestroyNow(&match->Owner());  // a match reads the inventory only once
    match = &Create("GameManager").Add<kv_GameManager>();
    EXPECT_EQ(match->BoostDamageActivated(), isActive);
  }
  // The last boost had one minute left. The same match must notice its end, although it doesn't
  // read the inventory again.
  clock.Advance(120);
  EXPECT_FALSE(match->BoostDamageActivated());
}

// A device loses its connection while it sleeps. This doesn't count as a failure.
TEST_F(ArenaTest, AConnectionLostDuringAPauseIsntAnError) {
  for (const float seconds : {1.5f, 3.0f}) {
    // The flag is static and outlives a match, so each pass clears it.
    MainSceneConnection::IsDisconnected = false;
    Enter(GameMode::FFA);
    Application::SetPaused(true);
    Application::SetPaused(false);
    // A loss 1.5 s after waking is still blamed on the sleep; one after 3 s counts as a failure.
    Play(seconds);
    Rooms::Disconnect();
    EXPECT_EQ(MainSceneConnection::IsDisconnected, seconds > 2) << seconds;
    DestroyNow(&match->Owner());
  }
}

}
