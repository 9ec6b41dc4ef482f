// Decorative parts of an arena depend on the quality setting and on the player's position.
#include "content/content.h"
#include "engine/picture/camera.h"
#include "engine/picture/culling.h"
#include "engine/picture/effects.h"
#include "engine/picture/quality.h"
#include "engine/scene/find.h"
#include "engine/scene/template.h"
#include "game/framework/core/app_controller.h"
#include "game/framework/scene/quality_controller.h"
#include "game/framework/scene/scene_controller.h"
#include "tests/support/world_test.h"

namespace {

// Puts a prop from the content in front of a camera and checks how much of it is shown. Each test
// has a helper that sets the device's quality, moves the camera along the z axis and reads the
// result: a flame's limit of particles, or the detail level of a painting.
class ArenaLooksTest : public WorldTest {
 protected:
  ArenaLooksTest() { RegisterContent(); }
  Camera& camera = Create("Eyes").Add<Camera>();
};

TEST_F(ArenaLooksTest, FlamesAreReducedOnWeakDevicesFarAwayAndOutOfView) {
  Create("SceneController").Add<SceneController>();
  SceneObject& torch = Instantiate(*Resources::Load<Template>("Props/Torch"), {0, 0, 4}, kNoTurn);
  const Particles& flame = *torch.GetBelow<Particles>();
  AppController::Instance()->SetPlayerCamera(&camera);
  const auto shownAt = [&](std::uint8_t quality, float metres) {
    QualityController::Instance()->SetDeviceQualitySettings(quality);
    // The torch stands at z = 4 and the camera looks along +z. So 4 metres put the camera at z = 0
    // and 40 metres at z = -36, with the torch ahead of it both times.
    camera.Owner().SetPosition({0, 0.1f, 4 - metres});
    Play(0.4f);
    return flame.maximum;
  };
  const int all = shownAt(5, 4);
  EXPECT_GT(all, 10);
  EXPECT_NEAR(shownAt(2, 4), all / 2, 1);
  EXPECT_NEAR(shownAt(1, 4), all / 4, 1);
  EXPECT_LT(shownAt(5, 40), all / 2);
  // Distance thins the flame but doesn't stop it; turning away does.
  EXPECT_TRUE(flame.IsPlaying());
  camera.Owner().SetEulerAngles({0, 180, 0});
  Play(0.1f);
  EXPECT_TRUE(flame.IsPaused());
}

TEST_F(ArenaLooksTest, PaintingsStayDetailedFartherAwayAtBetterQuality) {
  Quality::Shared().textureLimit = 1;  // as with little graphics memory: otherwise, they are always detailed
  SceneObject& painting = Instantiate(*Resources::Load<Template>("Props/Painting"), {0, 0, 0}, kNoTurn);
  const auto& picture = *painting.GetBelow<DetailGroup>();
  const auto reach = [&](std::uint8_t quality) {
    QualityController::Instance()->SetDeviceQualitySettings(quality);
    float metres = 1;
    // The limit ends the search if the level stays 0. The last check below would then fail with
    // 200.
    for (; metres < 200 && picture.LevelFor(camera) == 0; ++metres)
      camera.Owner().SetPosition({0, 0, -metres});
    return metres;
  };
  EXPECT_GT(reach(1), 5);
  EXPECT_GT(reach(3), reach(1) + 5);
  EXPECT_LT(reach(3), 100);
}

}
