// A match of two players in the game's own arena, among bots.
#include <filesystem>

#include "app/services.h"
#include "content/content.h"
#include "engine/base/random.h"
#include "engine/scene/find.h"
#include "engine/scene/scenes.h"
#include "game/ai/ai_sync.h"
#include "game/backend/account/playfab_manager.h"
#include "game/match/game_manager.h"
#include "game/match/player_properties.h"
#include "game/match/room_menu.h"
#include "game/match_ui/pause_screen.h"
#include "tests/support/hands.h"
#include "tests/support/two_games.h"

namespace {

// Plays a match in two games at once, Ann's and Bob's. Enter logs in, brings both into one room
// and waits for the arena's menu. Deploy then presses the button in that menu, so it needs Enter
// first. Each game keeps its files in a folder with a random name, which the destructor removes.
class MatchTest : public TwoGames {
 protected:
  using Keys = PropiertiesKeys;

  MatchTest() {
    StartServices({"", folder, false});
    RegisterContent();
  }
  ~MatchTest() override { std::filesystem::remove_all(folder); }

  // Until both see the panel.
  void Enter(GameMode mode) {
    PlayFabManager::Instance()->PlayFabLogin();  // makes it
    PlayFabManager::Instance()->LogIn();
    Play(0.5f);
    const std::string modeName(EnumName(mode));
    MeetInRoom({8, {{Keys::GameModeKey, modeName}, {Keys::TimeRoomKey, 600}, {Keys::Waiting, true}}, {}});
    // Only Ann loads the arena, yet the checks below expect its menu in Bob's game too.
    if (isAnn) Rooms::LoadLevel("Kestrun");
    Play(6.5f);
    // A failure here ends Enter but not the test that called it.
    ASSERT_TRUE(Menu());
    ASSERT_TRUE(Menu()->showMenu);
  }
  void Deploy() {
    Tap(Menu()->PausePanel->View().deployButton);
    Play(0.1f);
  }
  static kv_RoomMenu* Menu() { return Find<kv_RoomMenu>(); }
  static kv_GameManager& Manager() { return *Find<kv_GameManager>(); }
  static std::vector<std::string> Names(const kv_RoomMenu::PlayerList& list) {
    std::vector<std::string> names;
    for (const PlayerPtr& player : list) names.push_back(player->nickname);
    return names;
  }

  std::filesystem::path folder = testing::TempDir() + Random().Guid();
};

TEST_F(MatchTest, TheyPlayAmongBotsAndOneGoesHome) {
  Enter(GameMode::FFA);
  // Six bots and two players fill the eight places of the room.
  EXPECT_EQ(Manager().Bots().size(), 6u);
  EXPECT_FALSE(Manager().OurPlayer);
  Deploy();
  EXPECT_TRUE(Manager().OurPlayer);
  EXPECT_FALSE(Menu()->showMenu);
  const auto listed = Names(Menu()->Playerlist);
  // The set drops duplicates, so eight entries mean eight different names.
  EXPECT_EQ(std::set(listed.begin(), listed.end()).size(), 8u);

  Menu()->ShowPause();
  Play(0.1f);
  if (isBob) Tap(*Menu()->PausePanel->Owner().FindChild("leave"));
  Play(1);
  EXPECT_EQ(Scenes::Active().name, isBob ? "MainScene" : "Kestrun");
  Play(2);
  // Ann's arena had six bots and gets a seventh for Bob, while he is back in the menu, where there
  // are none.
  EXPECT_EQ(FindAll<kv_AISync>().size(), isBob ? 0u : 7u);  // one has come in his place
}

}
