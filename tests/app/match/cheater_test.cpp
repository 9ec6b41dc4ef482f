// Two complete games and Eve, a third player without one. She sends messages that no game would send.
#include "engine/scene/frame.h"
#include "game/match/bots/ai_sync.h"
#include "game/match/bots/bot_events.h"
#include "game/match/bots/monster_waves.h"
#include "game/match/damage_info.h"
#include "game/match/player/player_damage_manager.h"
#include "game/match/weapons/grenade.h"
#include "game/match/weapons/supply_drops.h"
#include "services/rooms/network_view.h"
#include "services/rooms/room_client.h"
#include "tests/app/match/match_games.h"
#include "tests/services/rooms/bare_clients.h"

namespace {

// Eve's raw messages go to a match of Ann and Bob, and both games then check that their state and
// their connections have survived. A test first enters the match and then calls LetIn, which makes
// Eve player 3 when her name is free. She exists only in Ann's process, so whatever she sends
// stands in a branch for Ann, while the checks mostly run in both games.
class CheaterTest : public MatchGames {
 protected:
  CheaterTest() {
    // Gives Eve her turn in the message phase of the frames. This is registered before she exists,
    // hence the check for null.
    Frame::At(Phase::Messages, [this] {
      if (eve) eve->Turn();
    });
  }

  // Connects Eve to the match, through the rooms service in Ann's process.
  void LetIn(const std::string& name) {
    // A second call replaces the client of the first. The first pause lets the connection come
    // about before Eve asks for the room, the second lets both games learn of her.
    if (isAnn) {
      eve = std::make_unique<BareClient>(clock, name);
      // Eve's greeting is a copy of the one Ann's game uses, with only the user name changed.
      wire::Hello hello = RoomClient::Get().hello;
      hello.username = "Eve";
      eve->session.Connect(RoomClient::Get().openLink(), hello);
    }
    Play(0.1f);
    if (isAnn) eve->session.Join("room");
    Play(0.1f);
  }
  static int ViewOf(const NetworkComponent& component) { return component.View()->Id(); }
  static std::vector<kv_AISync*> Bots() {
    std::vector<kv_AISync*> bots;
    for (const auto& bot : Manager().Bots()) bots.push_back(bot->Get<kv_AISync>());
    return bots;
  }

  std::unique_ptr<BareClient> eve;  // only in Ann's process
};

TEST_F(CheaterTest, NobodyCanEnterUnderAnotherPlayersName) {
  Enter(GameMode::FFA);
  // The name is taken, so the count stays at two. The same steps with a free name then raise it to
  // three, which shows that the name was the reason.
  LetIn("Bob");
  EXPECT_EQ(Rooms::Players().size(), 2u);
  LetIn("Eve");
  EXPECT_EQ(Rooms::Players().size(), 3u);
}

TEST_F(CheaterTest, OnlyTheMasterCreatesBotsAndSetsTheirScores) {
  Enter(GameMode::FFA);
  LetIn("Eve");
  const std::size_t bots = Bots().size();
  ASSERT_GT(bots, 0u);
  if (isAnn) {
    const int view = ViewOf(*Bots().front());
    // The 5000 is the score that no bot may have at the end.
    eve->session.RaiseEvent(212, {{10, view}, {11, 5000}, {12, 500}, {13, 0}, {14, 0}}, Cache::Room);
    StreamWriter data;
    BotData bot;
    bot.name = "Mine";
    data.Write(bot);
    // Each of the 90 invented bots gets a view of its own and is reported dead at once, so both
    // its creation and its death are put to the test.
    for (int i = 0; i < 90; ++i) {
      const int fake = eve->session.NewViewId();
      eve->session.MakeObject(
          {fake, eve->Number(), "Prefabs/AI/Bot_Easy_Team_1", Vec3(0, 1, 0), kNoTurn, data.Written()});
      StreamWriter death;
      kv_PlayerDamageManager::Death invented;
      invented.from = "Eve";
      death.Write(invented);
      eve->session.Call(fake, "SyncDie", death.Written(), false);
    }
  }
  Play(6);  // dead bots return after five seconds
  EXPECT_EQ(Bots().size(), bots);
  for (const kv_AISync* bot : Bots()) {
    EXPECT_LT(bot->score, 5000);
    EXPECT_NE(bot->aiName, "Mine");
  }
}

TEST_F(CheaterTest, KitsByOtherPlayersAreLimited) {
  Enter(GameMode::FFA);
  LetIn("Eve");
  if (isAnn) {
    const int view = ViewOf(*Find<kv_AirInstantiator>());
    for (int i = 0; i < 500; ++i) eve->session.Call(view, "SyncKitCall", {Vec3(0, 0, 1000), 0}, false);
  }
  Play(0.2f);
  // The number is exact: of 500 calls, twelve kits remain in both games. A different limit in the
  // game needs a different number here.
  EXPECT_EQ(FindAll<kv_AirInstance>().size(), 12u);
}

TEST_F(CheaterTest, GrenadesByOtherPlayersAreLimited) {
  Enter(GameMode::FFA);
  LetIn("Eve");
  if (isAnn) Rooms::SetMaster(Rooms::FindPlayer(3));  // makes Eve's client the one that controls the bots
  // Both games must know the new master before Eve acts as one.
  Play(0.1f);
  if (isAnn) {
    const int view = ViewOf(*Bots().front());
    for (int i = 0; i < 500; ++i)
      eve->session.Call(view, "FireSync", {std::string("Launcher"), 0.0f, Vec3(0, 30, 0), kNoTurn}, false);
  }
  Play(0.2f);
  EXPECT_EQ(FindAll<kv_Grenade>().size(), 40u);
}

// The rooms service closes the connection of games that send too much. What others send mustn't cause that.
TEST_F(CheaterTest, EndlessHitsDisconnectOnlyTheirSender) {
  Enter(GameMode::FFA);
  Manager().SetBotCanSpawn(false);  // bots could kill Ann, which would end the hits
  Deploy();
  Play(0.5f);
  kv_OnDamageInfo harmless;
  // Hits without damage leave Ann alive, so that all of them can be sent: ten in each of 500
  // frames.
  harmless.mDamage = 0;
  harmless.mFrom = "Bob";
  for (int frame = 0; frame < 500; ++frame) {
    // Null in Ann's game, so only Bob sends. He looks her avatar up again in every frame and sends
    // nothing if it is missing.
    SceneObject* const ann = isAnn ? nullptr : kv_PhotonHelper::FindPhotonPlayer(Rooms::FindPlayer(1));
    for (int i = 0; ann && i < 10; ++i) ann->Get<kv_PlayerDamageManager>()->GetDamage(harmless);
    Play(0.02f);
  }
  EXPECT_EQ(Rooms::InRoom(), isAnn);
}

TEST_F(CheaterTest, CountingWavesNeverDisconnectsAPlayer) {
  Enter(GameMode::GV);
  LetIn("Eve");
  if (isAnn) Rooms::SetMaster(Rooms::FindPlayer(3));
  Play(0.1f);
  const MorkinSpawnManager& waves = *Manager().MorkinSpawnManager;
  const int before = waves.WavesCount;
  // Two bursts of 700 calls stay below that limit one by one but not together, so the first pause
  // is the longer one.
  for (const float pause : {2.0f, 0.1f}) {  // the service accepts bursts of 800 calls
    for (int i = 0; isAnn && i < 700; ++i) eve->session.Call(ViewOf(waves), "SyncNewWave", {}, false);
    Play(pause);
  }
  // Proves that all 1400 calls have arrived. Otherwise the check of the connection would say
  // little.
  EXPECT_EQ(waves.WavesCount, before + 1400);
  // If counting the waves had made a game send messages as well, these 500 of its own could come
  // on top of them and exceed the limit.
  for (int i = 0; i < 500; ++i) Rooms::RaiseEvent(1, {}, Cache::Sender);
  Play(0.1f);
  EXPECT_TRUE(Rooms::InRoom());
}

TEST_F(CheaterTest, InvalidMonsterCountsByTheLastMasterAreHarmless) {
  Enter(GameMode::GV);
  LetIn("Eve");
  if (isAnn) Rooms::SetMaster(Rooms::FindPlayer(3));
  Play(0.1f);
  if (isAnn) {
    const int view = ViewOf(*Manager().MorkinSpawnManager);
    for (const char* name : {"SyncCountSpawnMorkins", "SyncCountLiveMorkins"})
      eve->session.Call(view, name, {-1'000'000'000}, true);
  }
  Play(0.1f);
  // With Eve gone, Ann becomes the master and takes over the negative counts. Bots must still
  // appear within three seconds.
  if (isAnn) eve->session.Disconnect();
  Play(3);
  EXPECT_EQ(Rooms::IsMaster(), isAnn);
  EXPECT_GT(Bots().size(), 0u);
}

}
