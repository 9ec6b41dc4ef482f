// What a scene shows at each quality, and how it distributes its particles.
#include "game/framework/scene/scene_controller.h"
#include "engine/picture/camera.h"
#include "engine/picture/effects.h"
#include "engine/picture/light.h"
#include "engine/picture/quality.h"
#include "engine/scene/find.h"
#include "game/framework/core/app_controller.h"
#include "game/framework/scene/particle_culling.h"
#include "game/framework/scene/particle_manager.h"
#include "game/framework/scene/quality_controller.h"
#include "tests/support/world_test.h"

namespace {

class SceneControllerTest : public WorldTest {
 protected:
  SceneControllerTest() {
    quality.SetDeviceQualitySettings(3);
    // With the camera at z = -1, an object at z = d - 1 is exactly d metres away. The tests use
    // this to place things at a share of the shadow distance.
    camera.Owner().SetPosition({0, 0, -1});
  }
  static MeshRenderer& Mesh(const char* name, Vec3 at = Vec3(0)) {
    auto& renderer = Create(name).Add<MeshRenderer>();
    renderer.Owner().SetPosition(at);
    return renderer;
  }
  // Activates the controller after it was filled, as scenes do.
  static SceneController& Start(const std::function<void(SceneController&)>& fill) {
    SceneObject& object = Create("SceneController");
    object.SetActive(false);
    auto& scene = object.Add<SceneController>();
    fill(scene);
    object.SetActive(true);
    return scene;
  }
  void ShowCamera() { AppController::Instance()->SetPlayerCamera(&camera); }
  QualityController& quality = *QualityController::Instance();
  Camera& camera = Create("Eyes").Add<Camera>();
};

TEST_F(SceneControllerTest, OnlyInvisibleCastersCastAndSelectedMeshesReceiveShadows) {
  const float reach = Quality::Shared().shadowDistance;
  MeshRenderer &wall = Mesh("Wall"), &ground = Mesh("Ground"), &standIn = Mesh("StandIn");
  MeshRenderer& prop = Mesh("Prop", {0, 0, reach * 1.2f - 1});
  standIn.castsShadows = Renderer::Shadows::Only;
  auto& lamp = Create("Lamp").Add<Light>();
  Start([&](SceneController& scene) {
    // The group marked true receives shadows from the start. The one marked false does so only
    // while it is close enough to the camera.
    scene.ToolsShadowController.MeshSupportShadow = {{true, {&ground}}, {false, {&prop}}};
  });
  EXPECT_EQ(wall.castsShadows, Renderer::Shadows::Off);
  EXPECT_FALSE(wall.receivesShadows);
  EXPECT_TRUE(ground.receivesShadows);
  EXPECT_FALSE(prop.receivesShadows);
  EXPECT_TRUE(lamp.inLightMap);
  Play(0.3f);
  EXPECT_FALSE(prop.receivesShadows);  // there is no camera yet
  ShowCamera();
  Play(0.3f);
  EXPECT_TRUE(prop.receivesShadows);
  // The limits for gaining and losing shadows differ, so a mesh near the border doesn't flicker.
  // Having gained them at 1.2 times the shadow distance, the prop keeps them at 1.3 and loses them
  // at 1.55. Back at 1.3 it remains without, although it had them there before.
  for (const auto& [share, receives] : {std::pair(1.3f, true), {1.55f, false}, {1.3f, false}}) {
    prop.Owner().SetPosition({0, 0, reach * share - 1});
    Play(0.3f);
    EXPECT_EQ(prop.receivesShadows, receives) << share;
  }
  // This overrides the distance: the prop is still at 1.3, where it has just been refused shadows.
  Quality::Shared().shadowsEverywhere = true;
  Play(0.3f);
  EXPECT_TRUE(prop.receivesShadows);
  EXPECT_TRUE(standIn.Enabled());
  quality.SetDeviceQualitySettings(1);
  EXPECT_FALSE(standIn.Enabled());
}

TEST_F(SceneControllerTest, TheQualityTemplateDecidesWhichDetailsAreShown) {
  std::array<Ref<SceneObject>, 6> all;
  for (auto& one : all) one = &Create("Thing");
  // One digit per object: first the details of the low, normal and medium level, then the three
  // objects for post effects.
  const auto shown = [&] {
    std::string text;
    for (const auto& one : all) text += one->ActiveSelf() ? '1' : '0';
    return text;
  };
  SceneController& scene = Start([&](SceneController& made) {
    auto& objects = made.ToolsSceneGameObjectsController;
    objects.DetailLevelLow = {all[0]}, objects.DetailLevelNormal = {all[1]},
    objects.DetailLevelMedium = {all[2]};
    made.ToolsPostFxController = {all[3], all[4], all[5]};
  });
  PlayFrame();
  EXPECT_EQ(shown(), "110000");
  quality.SetUseGlobalPostFx(true);
  EXPECT_EQ(shown(), "110100");
  // The highest quality adds the third group of details and replaces the first effect object with
  // the third, so no two effect objects are active together.
  quality.SetDeviceQualitySettings(5);
  EXPECT_EQ(shown(), "111001");
  quality.SetUseGlobalPostFx(false);
  // A forced effect appears although the player has switched effects off. The number counts from
  // 1, so 2 means the fifth object in the list.
  scene.ForcedPostFxEnable(2);
  // Level 0 leaves only the low details.
  scene.SceneGameObjects(0);
  EXPECT_EQ(shown(), "100010");
}

TEST_F(SceneControllerTest, EffectsHaveFewerParticlesFarAway) {
  SceneObject& smoke = Create("Smoke");
  auto& particles = smoke.Add<Particles>();
  auto& renderer = smoke.Add<ParticleRenderer>();
  auto& manager = smoke.Add<ParticleManager>();
  manager.ParticlesGroup.emplace_back().particleSystem = &particles;
  PlayFrame();
  // The maximum falls with the distance, from 200 close by to 10 far away, with values in between
  // on the way.
  for (const auto& [metres, most] : {std::pair(3.0f, 200), {12.5f, 57}, {20.0f, 10}}) {
    manager.ParticleManagerUpdate({0, 0, metres});
    EXPECT_EQ(particles.maximum, most);
  }
  // A position of zero isn't treated as very near, which would allow 200 particles. The effect is
  // paused and hidden instead.
  manager.ParticleManagerUpdate(Vec3(0));
  EXPECT_TRUE(particles.IsPaused());
  EXPECT_FALSE(renderer.Enabled());
  manager.dividerCount = 0.5f;
  manager.ParticlesGroup[0].maxDistanceParticle = 0;
  // With a maximum distance of 0, even 3 m counts as far, which gives 10 particles, and the
  // divider makes that 5. The second update proves that the divider isn't applied to its own
  // result.
  for (int i = 0; i < 2; ++i) manager.ParticleManagerUpdate({0, 0, 3});
  EXPECT_TRUE(particles.IsPlaying());
  EXPECT_EQ(particles.maximum, 5);
}

TEST_F(SceneControllerTest, EffectsPauseWhileOutOfView) {
  SceneObject& smoke = Create("Smoke");
  smoke.SetPosition({0, 0, 20});
  auto& particles = smoke.Add<Particles>();
  smoke.Add<ParticleRenderer>();
  Start([](SceneController&) {});
  // Inactive while the culling is set up, so that it starts with its target and radius in place.
  smoke.SetActive(false);
  auto& culling = smoke.Add<CustomParticleCulling>();
  culling.target = &particles;
  culling.cullingRadius = 2;
  smoke.SetActive(true);
  Play(0.1f);
  // Without a camera nothing can be in view, so the effect waits.
  EXPECT_TRUE(particles.IsPaused());
  ShowCamera();
  Play(0.1f);
  EXPECT_TRUE(particles.IsPlaying());
  AppController::Instance()->SetPlayerCamera(nullptr);
  ShowCamera();  // another camera takes over within the same frame
  Play(0.1f);
  EXPECT_TRUE(particles.IsPlaying());
  // The camera now looks away from the smoke, which is 21 m in front of its old view.
  camera.Owner().SetEulerAngles({0, 180, 0});
  Play(0.1f);
  EXPECT_TRUE(particles.IsPaused());
  culling.SetEnabled(false);
  // Switching the culling off must not leave the effect paused, even though it is still out of
  // view.
  EXPECT_TRUE(particles.IsPlaying());
}

TEST_F(SceneControllerTest, DeadPlayersSeeTheEffectsAroundTheirKiller) {
  SceneObject& torch = Create("Torch");
  torch.SetActive(false);
  torch.SetPosition({0, 0, 20});
  auto& flame = torch.Add<Particles>();
  const auto& renderer = torch.Add<ParticleRenderer>();
  // Two components control the same flame: one by distance, the other by view. Both have to find
  // the new camera, or the flame would stay hidden or paused.
  torch.Add<ParticleManager>().ParticlesGroup.emplace_back().particleSystem = &flame;
  torch.Add<CustomParticleCulling>().target = &flame;
  Start([](SceneController&) {});
  torch.SetActive(true);
  ShowCamera();
  Play(0.3f);
  Destroy(&camera.Owner());
  AppController::Instance()->SetPlayerCamera(nullptr);
  Play(0.3f);
  EXPECT_FALSE(renderer.Enabled());
  SceneObject& killCamera = Create("KillCamera");
  // This camera is never given to the AppController, so it can only be found by its tag. It is 5 m
  // from the torch.
  killCamera.tag = "MainCamera";
  killCamera.SetPosition({0, 0, 15});
  killCamera.Add<Camera>();
  Play(0.3f);
  EXPECT_TRUE(renderer.Enabled() && flame.IsPlaying());
}

}
