/*
 * Hands cameras to AppController with and without a SceneController in the world and checks the
 * cull distances they get, then the textures shared by all shaders.
 */
#include "game/framework/core/app_controller.h"

#include "engine/picture/camera.h"
#include "engine/picture/quality.h"
#include "game/framework/scene/quality_controller.h"
#include "game/framework/scene/scene_controller.h"
#include "tests/support/world_test.h"

namespace {

class AppControllerTest : public WorldTest {
 protected:
  // The texture test never mentions app but needs the controller that is fetched here.
  AppController& app = *AppController::Instance();
};

TEST_F(AppControllerTest, TheCamerasRangeDependsOnTheScene) {
  Camera& early = Create("Early").Add<Camera>();
  app.SetPlayerCamera(&early);
  // There is no SceneController yet, so the distances stay at 0.
  EXPECT_EQ(early.cullDistances[0], 0);
  EXPECT_EQ(app.MainCamera(), &early);

  Create("Scene").Add<SceneController>().ToolsSceneGameObjectsController.GlobalFarClip = 80;
  Camera& camera = Create("Eyes").Add<Camera>();
  app.SetPlayerCamera(&camera);
  // Layer 23 takes the scene's 80, layer 29 gets 50 and layer 5 is left at 0.
  EXPECT_EQ(camera.cullDistances[23], 80);
  EXPECT_EQ(camera.cullDistances[29], 50);
  EXPECT_EQ(camera.cullDistances[5], 0);
}

TEST_F(AppControllerTest, AllShadersGetTheNoiseAndBloodTextures) {
  PlayFrame();
  for (const char* name : {"_NoiseTex", "_DecalTex"})
    EXPECT_TRUE(Quality::Shared().globals.GetTexture(name)) << name;
}

TEST_F(AppControllerTest, ClearingTheCameraCreatesNoService) {
  app.SetPlayerCamera(nullptr);
  EXPECT_FALSE(QualityController::IsAlive());
}

}
