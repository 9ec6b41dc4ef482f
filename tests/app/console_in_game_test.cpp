// The console's commands in the complete game, in the menu and during a match with bots.
#include "app/autopilot.h"
#include "app/rooms.h"
#include "app/services.h"
#include "content/content.h"
#include "engine/picture/air.h"
#include "engine/picture/camera.h"
#include "engine/scene/find.h"
#include "engine/scene/scenes.h"
#include "engine/storage/files.h"
#include "engine/storage/settings.h"
#include "game/account/own.h"
#include "game/commands/console_commands.h"
#include "game/framework/console/console.h"
#include "game/match/bots/ai_sync.h"
#include "game/match/rules/room_menu.h"
#include "game/match/rules/utility_helper.h"
#include "services/device/device.h"
#include "services/rooms/client.h"
#include "tests/support/world_test.h"

namespace {

// Types console commands into the running game and watches what they do to the scene, the rooms
// and the player's store. The constructor brings up the services, rooms, content and main scene in
// which a test starts. A test goes on from there, or first has the autopilot take it into a match,
// and then sends its commands one at a time, with a frame played after each.
class ConsoleInGameTest : public WorldTest {
 protected:
  ConsoleInGameTest() {
    RegisterOwnCommands();
    StartRooms({}, StartServices({{}, Files::PlayerFolder() / "services", true}));
    RegisterContent();
    Settings::SetInt("TutorialComplete", 1);
    Scenes::Load("MainScene");
    Play(5);
  }
  static void EnterMatch() {
    StartAutopilot(600);
    Play(25);
    ASSERT_TRUE(Find<kv_RoomMenu>()) << Scenes::Active().name;
    // The autopilot has done its part by now. Left alive, it could go on acting while the commands
    // are tested.
    DestroyNow(FindByName("Autopilot"));
  }
  static void Run(const std::string& line) {
    Console::Instance()->ExecCMDInputString(line);
    PlayFrame();
  }
  static std::string Lines() {
    std::string all;
    for (const auto& message : Console::FindCustomQueue({})) all += message.text;
    return all;
  }
  static void RunAll() {
    std::vector<std::string> names, scenes;
    // Commands that load a scene run last, as they would take the others out of the scene under
    // test.
    for (const auto& [name, help] : Console::Instance()->CommandHelp())
      (ToLower(name).ends_with("loadscene") ? scenes : names).push_back(name);
    names.insert(names.end(), scenes.begin(), scenes.end());
    for (const std::string& name : names) {
      // Besides empty, wrong and small values, this tries 2147483648, which is one more than a
      // signed 32-bit integer holds.
      for (const char* argument : {"", "word", "-1", "0", "1", "9", "2147483648"}) Run(name + " " + argument);
    }
    // Whatever the commands print, the device's id must not be in it.
    EXPECT_EQ(Lines().find(Device::UniqueId()), std::string::npos);
    Play(5);
  }
};

TEST_F(ConsoleInGameTest, AnyCommandIsSafeInTheMenu) {
  ExpectError("a reference to");
  ExpectError("There is no region");
  RunAll();
}

TEST_F(ConsoleInGameTest, AnyCommandIsSafeInAMatch) {
  EnterMatch();
  ExpectError("a reference to");
  RunAll();
}

TEST_F(ConsoleInGameTest, CommandsAddAndRemoveBotsAndLeaveTheMatch) {
  EnterMatch();
  const auto bots = [] { return FindAll<kv_AISync>().size(); };
  Run("AIEnable 0");
  EXPECT_EQ(bots(), 0u);
  Run("AIEnable 1");
  EXPECT_EQ(bots(), 7u);
  Run("AISpawnMorkin");
  EXPECT_EQ(bots(), 8u);

  Run("Gui 1");
  EXPECT_FALSE(FindByName("UI"));
  EXPECT_FALSE(FindByName("WeaponCamera")->Get<Camera>()->Enabled());
  Run("Gui 2");
  EXPECT_TRUE(FindByName("UI"));
  EXPECT_TRUE(FindByName("WeaponCamera")->Get<Camera>()->Enabled());

  Run("loadScene 2");
  Play(5);
  EXPECT_EQ(Scenes::Active().name, "MainScene");
  EXPECT_TRUE(Rooms::InLobby());
  // A second match shows that loadScene left the rooms in a state from which one can be entered
  // again.
  EnterMatch();
}

TEST_F(ConsoleInGameTest, CommandsChangeRegionLevelAndBoosts) {
  StartAutopilot(600);
  Play(3);
  DestroyNow(FindByName("Autopilot"));
  Run("chReg usw");
  Run("maxLevel");
  Run("AddBoost BoostDamage 60");
  Play(4);
  EXPECT_EQ(Rooms::PreferredRegion(), Region::usw);
  EXPECT_TRUE(Rooms::InLobby());
  PlayFabStore& store = Own::Store();
  EXPECT_EQ(store.PlayerSettings()->Progress.CurrentLevel, 100);
  EXPECT_GE(store.UserVirtualCurrency()->Get(PlayerCurrencyType::Golds), 1'000'000);
  const double now = kv_UtilityHelper::GetUnixTimestamp(store.UtcNow());
  // The boost's 60 are minutes: 60 * 60 = 3600 seconds. The tolerance of 10 covers the time played
  // since the command.
  EXPECT_NEAR(store.PlayerSettings()->Items.Get("BoostDamage")->Timestamp, now + 3600, 10);
}

}
