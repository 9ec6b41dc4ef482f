// The complete game in one process, built as its program does. It plays by itself.
#include "app/autopilot.h"
#include "app/rooms.h"
#include "app/services.h"
#include "content/content.h"
#include "engine/input/input.h"
#include "engine/picture/camera.h"
#include "engine/scene/find.h"
#include "engine/scene/frame.h"
#include "engine/scene/scenes.h"
#include "engine/sound/sound.h"
#include "engine/storage/files.h"
#include "engine/time/routine_runner.h"
#include "game/account/connection_popups.h"
#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "game/framework/core/input_settings.h"
#include "game/framework/core/virtual_input.h"
#include "game/framework/rooms/player_properties.h"
#include "game/match/bots/ai_sync.h"
#include "game/match/event_handler.h"
#include "game/match/rules/game_manager.h"
#include "game/match/rules/room_menu.h"
#include "game/menu/hub/main_scene_connection.h"
#include "services/panels/panel.h"
#include "services/rooms/client.h"
#include "tests/support/world_test.h"

namespace {

// Plays the real program and records what a player would notice: the scenes entered and the
// interface sounds heard. The tests compare these records after letting game time pass.
class BattleTest : public WorldTest {
 protected:
  BattleTest() {
    StartRooms({}, StartServices({{}, Files::PlayerFolder() / "services", false}));
    RegisterContent();
    Scenes::OnChanged.Add([this](const SceneInfo&, const SceneInfo& next) { visited.push_back(next.name); });
    Frame::At(Phase::Messages, [this] { Listen(); });
  }
  // In order and with repeats, so its length also tells how many scene changes there were.
  std::vector<std::string> visited;
  std::set<std::string> heard;  // which sounds of the interface were played

 private:
  void Listen() {
    // Runs once per frame and looks for the clips among the current voices. Repeats don't matter,
    // because the names go into a set.
    for (const char* name : {"open", "buy", "error", "reward", "countdown", "start"}) {
      const auto clip = Resources::Load<AudioClip>(std::string("Sounds/Interface/") + name);
      for (const Voice& voice : Sound::Voices()) {
        if (voice.clip == clip) heard.insert(name);
      }
    }
  }
};

TEST_F(BattleTest, ANewPlayerReturnsFromAMatchWithItsRewards) {
  Scenes::Load(0);
  PlayFrame();
  StartAutopilot(20);
  Play(25);
  // Splash screen, menu and map. This must be an assertion, as the lines below would otherwise
  // read past the end.
  ASSERT_EQ(visited.size(), 3u);
  EXPECT_EQ(visited[0], "SplashScenes");
  EXPECT_EQ(visited[1], "MainScene");
  EXPECT_THAT(visited[2], testing::AnyOf("Kestrun", "Sundral", "Dransk", "Gravemoor"));
  EXPECT_TRUE(Find<kv_RoomMenu>()->isPlaying);
  EXPECT_EQ(FindAll<kv_AISync>().size(), 7u);

  Play(30);
  ASSERT_EQ(visited.size(), 4u);
  EXPECT_EQ(visited[3], "MainScene");
  EXPECT_TRUE(Rooms::InLobby());
  const PlayFabManager& account = *PlayFabManager::Instance();
  EXPECT_EQ(account.GetStatistics("NumOfBattles"), 1);
  EXPECT_GT(account.PlayerSettings()->Progress.Experience, 0);

  PlayFabStore& store = Own::Store();
  // The match isn't relied on for every sound. A bonus, a payment of 10 credits and the popup for
  // a lost connection are added by hand, then all six names that Listen knows must have been
  // heard.
  store.DailyBonus(1);
  Play(1);
  store.CommitAndPushCurrency(PlayerCurrencyType::Credits, -10);
  PopupManager::Instance()->GetRegisteredPopup<PopupLostConnectionView>()->Show();
  Play(1);
  EXPECT_THAT(heard, testing::UnorderedElementsAre("open", "countdown", "start", "reward", "buy", "error"));
}

TEST_F(BattleTest, TheAutopilotHitsEnemiesAndYieldsToAPerson) {
  InputSettings::ProposeAssists(false);
  Scenes::Load(0);
  PlayFrame();
  StartAutopilot(120);
  const auto score = [] { return PlayerProperties::GetPlayerScore(Rooms::LocalPlayer()); };
  // Stops at the first points, so the 120 seconds are only the upper limit.
  for (int second = 0; second < 120 && score() == 0; ++second) Play(1);
  EXPECT_GT(score(), 0);

  const auto isSteered = [] {
    const TouchInput& hands = CrossPlatformInputManager::Touch();
    return hands.Axis("Horizontal") != 0 || hands.Axis("Vertical") != 0 || hands.Held("Attack");
  };
  // Gives the autopilot up to 1000 frames to start or stop steering while the player's figure is
  // alive.
  const auto waitFor = [&](bool steered) {
    for (int frame = 0; frame < 1000 && !(kv_GameManager::isAlive && isSteered() == steered); ++frame)
      PlayFrame();
    return isSteered() == steered;
  };
  ASSERT_TRUE(waitFor(true));
  // One short key press by a person must keep the autopilot's hands off for all of the next 200
  // frames, long after the key is released. Then it has to take over again.
  Input::FeedKey(Key::C, true);
  PlayFrame();
  Input::FeedKey(Key::C, false);
  for (int frame = 0; frame < 200; ++frame) {
    PlayFrame();
    ASSERT_FALSE(isSteered()) << frame;
  }
  EXPECT_TRUE(waitFor(true));

  Input::TakeAway();  // the person uses the mouse in another window
  int steered = 0;
  // Mouse movement now belongs to another window and must not hold the autopilot back. One steered
  // frame is enough, since it needn't steer in each.
  for (int frame = 0; frame < 200; ++frame) {
    Input::FeedMouseMovement({20, 0});
    PlayFrame();
    steered += isSteered();
  }
  EXPECT_GT(steered, 0);
}

TEST_F(BattleTest, TheCameraShowsThePlayersGun) {
  Scenes::Load("MainScene");
  Play(8);
  const Vec3 magazine = FindByName("magazine")->Position();
  // Both hands have to be within 0.3 of the magazine, so a gun that hangs apart from the figure
  // fails. The message names the hand.
  for (const char* hand : {"RightHand", "LeftHand"})
    EXPECT_LT(Distance(FindByName(hand)->Position(), magazine), 0.3f) << hand;
  EXPECT_TRUE(Camera::Main()->CurrentView().Touches(magazine, 0));
}

// When the player is back in the menu, nothing remains of the match.
TEST_F(BattleTest, MatchesLeaveNoObjectsBehind) {
  // Counts the objects by name, through all children of the scene's roots and the persistent ones.
  // A std::function is used because the lambda has to call itself.
  const auto count = [] {
    std::map<std::string, int> objects;
    const std::function<void(const SceneObject&)> add = [&](const SceneObject& object) {
      // The contents of the menu depend on what the player has won.
      if (object.Get<MainSceneConnection>()) return;
      ++objects[object.name];
      for (const SceneObject* child : object.Children()) add(*child);
    };
    for (const SceneObject* root : SceneRoots()) add(*root);
    for (const SceneObject* root : PersistentRoots()) add(*root);
    return objects;
  };
  // Creates the parent of all panels first. It is never destroyed, so it would count as left behind.
  Panel::Show({"", "", {"OK"}}, [](int, const std::string&) {}).Decline();
  Scenes::Load(0);
  PlayFrame();
  std::map<std::string, int> afterFirst;
  std::size_t routines = 0;
  for (int match = 1; match <= 4; ++match) {
    StartAutopilot(5);
    Play(45);
    // The splash screen and the menu make 2, and each match adds its map and the return to the
    // menu: 4 after the first match, 10 after the fourth.
    ASSERT_EQ(visited.size(), 2 + 2u * match) << visited.back();
    // Removed before counting, so that each match starts with a new autopilot and none is counted.
    DestroyNow(FindByName("Autopilot"));
    // The first match sets the measure: what it creates and keeps is accepted, and only changes in
    // the three after it count.
    if (match == 1) afterFirst = count(), routines = RoutineRunner::Count();
  }
  std::string more;
  // A name that is new since the first match is compared with 0, because the map's operator adds
  // it. Names that have disappeared entirely aren't looked at.
  for (const auto& [name, objects] : count()) {
    if (const int before = afterFirst[name]; objects != before)
      more += name + ": " + ToText(before) + " -> " + ToText(objects) + "\n";
  }
  EXPECT_EQ(more, "");
  EXPECT_LE(RoutineRunner::Count(), routines);
  // Expands to one bool per event, each of which must have no listeners left. A listener that
  // outlived its match would show up here even if its object is gone.
  const auto expectUnheard = [](const auto&... events) {
    EXPECT_THAT((std::vector<bool>{events.Empty()...}), testing::Each(true));
  };
  using Events = kv_EventHandler;  // the guns of the figures in the menu listen to the other events
  expectUnheard(Events::OnFall, Events::OnKillFeed, Events::OnKillEnemy, Events::OnPickUp, Events::OnKitAir,
                Events::OnRoundTime, Events::OnSmallImpact, Events::OnDamage, Events::OnLocalPlayerDeath,
                Events::OnLocalPlayerSpawn, Events::OnUpdateSlot);
}

}
