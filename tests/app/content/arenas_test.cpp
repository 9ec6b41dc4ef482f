// The arenas as players find them: in their own scenes, during a match.
#include "app/rooms.h"
#include "app/services.h"
#include "content/content.h"
#include "content/match/maps.h"
#include "engine/physics/casts.h"
#include "engine/physics/surface_collider.h"
#include "engine/scene/find.h"
#include "engine/scene/scenes.h"
#include "engine/storage/files.h"
#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "game/framework/rooms/player_properties.h"
#include "game/match/bots/ai_sync.h"
#include "services/rooms/client.h"
#include "tests/support/world_test.h"

namespace {

// Loads an arena as part of a match and watches the bots in it. The constructor has to go step by
// step, with time played in between: log in, connect, create a room, and only then load the level
// that the test's parameter selects. The test then gathers the names of the props that bots are
// found inside.
class ArenasTest : public WorldTest, public testing::WithParamInterface<int> {
 protected:
  ArenasTest() {
    StartServices({{}, Files::PlayerFolder() / "services", false});
    StartRooms({}, [](auto...) { return true; });
    RegisterContent();
    Own::Login();  // creates the login object
    PlayFabManager::Instance()->LogIn();
    Play(0.5f);
    Rooms::Connect("1.0");
    Play(4);  // looks for the fastest region first
    Rooms::Create("room",
                  {8, {{PropiertiesKeys::GameModeKey, "FFA"}, {PropiertiesKeys::TimeRoomKey, 600}}, {}});
    Play(0.1f);
    Rooms::LoadLevel(MatchMaps()[static_cast<std::size_t>(GetParam())].scene);
    Play(0.1f);
  }

  // The names of the props that contain the middle of the object.
  static std::set<std::string> PropsAround(const SceneObject& object) {
    std::vector<Ref<Collider>> touched;
    Physics::Overlap(object.Position(), 0.01f, touched, {.surfaces = false});
    std::set<std::string> names;
    for (const Ref<Collider>& one : touched) {
      // Colliders marked castsOnly may overlap a bot without counting.
      if (dynamic_cast<SurfaceCollider*>(one.Get()) && !one->castsOnly) names.insert(one->Owner().name);
    }
    return names;
  }
};
// The end of the range is exclusive, so each parameter is a valid index into MatchMaps().
INSTANTIATE_TEST_SUITE_P(All, ArenasTest, testing::Range(0, static_cast<int>(MatchMaps().size())));

TEST_P(ArenasTest, BotsWalkAroundPropsWhichCastShadows) {
  const auto props = FindAll<SurfaceCollider>();
  // Without a minimum, an arena with no props would pass the loop below unchecked.
  EXPECT_GT(props.size(), 50u);
  for (const SurfaceCollider* prop : props)
    EXPECT_TRUE(prop->Owner().FindChild("Shadow")) << prop->Owner().name;

  std::set<std::string> entered;
  int bots = 0;
  for (float time = 0; time < 30; time += 0.02f) {
    PlayFrame();
    for (const kv_AISync* bot : FindAll<kv_AISync>()) entered.merge(PropsAround(bot->Owner())), ++bots;
  }
  // Thirty seconds in steps of 0.02 are about 1500 frames, so 5000 sightings mean more than three
  // bots on average. This keeps the next check from passing in an empty arena.
  EXPECT_GT(bots, 5000);
  EXPECT_THAT(entered, testing::IsEmpty());
}

}
