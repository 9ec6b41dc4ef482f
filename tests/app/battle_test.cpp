// The whole game in one process, as its program puts it together, played by nobody but itself.
#include "app/autopilot.h"
#include "app/rooms.h"
#include "app/services.h"
#include "content/content.h"
#include "engine/scene/scenes.h"
#include "engine/storage/files.h"
#include "tests/support/world_test.h"

namespace {

class BattleTest : public WorldTest {
 protected:
  BattleTest() {
    StartRooms({}, StartServices({{}, Files::PlayerFolder() / "services", false}));
    RegisterContent();
    Scenes::OnChanged.Add([this](const SceneInfo&, const SceneInfo& next) { visited.push_back(next.name); });
  }
  std::vector<std::string> visited;
};

TEST_F(BattleTest, ANewPlayerComesFromTheFirstSceneIntoAMatch) {
  Scenes::Load(0);
  PlayFrame();
  StartAutopilot(60);
  Play(25);
  ASSERT_EQ(visited.size(), 3u);
  EXPECT_EQ(visited[0], "SplashScenes");
  EXPECT_EQ(visited[1], "MainScene");
  EXPECT_THAT(visited[2], testing::AnyOf("Kestrun", "Sundral", "Dransk", "Gravemoor"));
}

}
