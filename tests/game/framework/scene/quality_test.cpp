// How the device and the player's choice determine the picture's quality.
#include "engine/picture/quality.h"
#include "engine/picture/camera.h"
#include "engine/scene/find.h"
#include "engine/storage/settings.h"
#include "engine/ui/canvas.h"
#include "game/framework/core/app_controller.h"
#include "game/framework/scene/quality_controller.h"
#include "game/framework/scene/quality_template_base.h"
#include "game/framework/scene/scene_controller.h"
#include "services/device/device.h"
#include "tests/support/world_test.h"

namespace {

class QualityTest : public WorldTest {
 protected:
  // A fixed size makes the resolutions expected below independent of the machine that runs the
  // tests.
  QualityTest() { Screen::SetSize({1280, 720}); }
  static void RunOn(int megahertz, const std::string& model = "Desktop") {
    DeviceFacts facts;
    facts.processorMegahertz = megahertz;
    facts.model = model;
    Device::SetFacts(facts);
  }
  static QualityController& Controller() { return *QualityController::Instance(); }
  Quality& quality = Quality::Shared();
};

TEST_F(QualityTest, TheProcessorDecidesUntilThePlayerChooses) {
  AndroindDevices devices;
  AppleDevices others;
  // Each row has a speed, then the level for AndroindDevices and the one for AppleDevices.
  // Neighbouring speeds test both sides of a limit: 2651 gives level 5 but 2650 gives 4, and 1451
  // gives 2 but 1450 gives 1. AppleDevices keep the higher level at both 2650 and 1450. A speed of
  // 0 gives the highest level, not the lowest.
  for (const auto& [megahertz, chosen, other] :
       {std::tuple(2651, 5, 5), {2650, 4, 5}, {1451, 2, 2}, {1450, 1, 2}, {1400, 1, 1}, {0, 5, 5}}) {
    RunOn(megahertz);
    EXPECT_EQ(devices.TemplateDefaultIndexID(), chosen) << megahertz;
    EXPECT_EQ(others.TemplateDefaultIndexID(), other) << megahertz;
  }
}

TEST_F(QualityTest, KnownDevicesHaveTheirOwnQualitySettings) {
  QualityTemplateBase all;
  all.DefaultTemplates = {{1, {}}, {3, {}}};
  // The index is the position in the list, so this changes the template of level 3, not of level
  // 1.
  all.DefaultTemplates[1].Template.ShadowDistance = 33;
  // "Kite" is listed here and also has a template of its own, which must win: 77 instead of 33.
  // "Slate" has only this entry, which lifts it to level 3 although 1000 MHz alone would give
  // level 1.
  all.AndroindDevices.DefaultTemplatesForDevice = {{3, {"Slate", "Kite"}}};
  all.AndroindDevices.CustomTemplatesForDevice = {{"Kite", {}}};
  all.AndroindDevices.CustomTemplatesForDevice[0].CustomTemplate.ShadowDistance = 77;
  RunOn(1000, "Kite");
  EXPECT_EQ(all.GetQualityTemplat().ShadowDistance, 77);
  RunOn(1000, "Slate");
  EXPECT_EQ(all.GetQualityTemplat().ShadowDistance, 33);
  EXPECT_EQ(all.GetCurQualityTemplat(9).TextureLimit, 1);  // unknown levels get the lowest quality
}

TEST_F(QualityTest, WithoutAGraphicsCardTheMenuIsAsSmoothAsAMatchUntilThePlayerChooses) {
  RunOn(4000);
  Device::LackGraphicsCard();
  // Choice 0 stands for no choice by the player, so the device decides.
  Controller().SetDeviceQualitySettings(0);
  EXPECT_EQ(quality.frameRate, 60);
  EXPECT_NE(quality.shadows, Quality::Shadows::Off);
  Controller().SetDeviceQualitySettings(1);
  EXPECT_EQ(quality.frameRate, 30);
}

// There, drawing takes the same time at both settings, so the automatic one shouldn't look poorer.
TEST_F(QualityTest, WithoutAGraphicsCardTheAutomaticQualityShowsAsMuchAsMedium) {
  RunOn(4000);
  Device::LackGraphicsCard();
  Controller().SetDeviceQualitySettings(3);
  // A copy, so that switching to the automatic quality below can't change the values to compare
  // with.
  const QualityTemplate medium = Controller().GetDevicePerforms();
  Controller().SetDeviceQualitySettings(0);
  const QualityTemplate& automatic = Controller().GetDevicePerforms();
  EXPECT_EQ(automatic.ShadersQuality, medium.ShadersQuality);
  EXPECT_GE(automatic.ShadowDistance, medium.ShadowDistance);
  EXPECT_GE(automatic.PostFXLimit, medium.PostFXLimit);
  EXPECT_GE(automatic.ParticleVFXLimit, medium.ParticleVFXLimit);
  EXPECT_GE(automatic.FlockLimit, medium.FlockLimit);
  EXPECT_GE(automatic.PlantsLimit, medium.PlantsLimit);
  EXPECT_GE(automatic.LodBias, medium.LodBias);
}

TEST_F(QualityTest, EachLevelShowsMoreAndTheChoiceIsSaved) {
  // Starting below zero lets the lowest level have a shadow distance of 0. From then on each level
  // must reach strictly further, while the particle limit may stay the same.
  float shadows = -1;
  int particles = 0;
  for (std::uint8_t choice = 1; choice <= 5; ++choice) {
    Controller().SetDeviceQualitySettings(choice);
    EXPECT_EQ(Controller().DeviceQualitySettings(), choice);
    EXPECT_GT(quality.shadowDistance, shadows);
    EXPECT_GE(Controller().GetDevicePerforms().ParticleVFXLimit, particles);
    // These are the rates outside matches: 30 for choices 1 and 2, and 60 from 3 on.
    EXPECT_EQ(quality.frameRate, choice < 3 ? 30 : 60);
    shadows = quality.shadowDistance;
    particles = Controller().GetDevicePerforms().ParticleVFXLimit;
  }
  EXPECT_EQ(Settings::GetInt("SettingsDeviceQuality"), 5);
}

TEST_F(QualityTest, MatchesRunAt60FramesPerSecondAlsoAfterThePlayersDeath) {
  // The lowest choice runs at 30 outside matches, so a rate of 60 can only come from the type of
  // the scene.
  Controller().SetDeviceQualitySettings(1);
  const auto enter = [](SceneType type) {
    SceneObject& scene = Create("SceneController");
    // The controller must know its scene type before it becomes active, since that is when it sets
    // the frame rate.
    scene.SetActive(false);
    scene.Add<SceneController>().SceneType = type;
    scene.SetActive(true);
  };
  enter(SceneType::GAME);
  EXPECT_EQ(quality.frameRate, 60);
  AppController::Instance()->SetPlayerCamera(&Create("Eyes").Add<Camera>());
  // Losing the camera is what happens when the player dies. It must not bring back the rate of the
  // menu.
  AppController::Instance()->SetPlayerCamera(nullptr);
  EXPECT_EQ(quality.frameRate, 60);
  enter(SceneType::MENU);
  EXPECT_EQ(quality.frameRate, 30);
}

TEST_F(QualityTest, OnlySlowDevicesWithoutAChoiceHaveNoShadows) {
  // The speed is set before the controller is first used here, because the checks read the quality
  // it applies without any choice.
  RunOn(1999);
  EXPECT_EQ(Controller().DeviceQualitySettings(), 0);
  EXPECT_EQ(quality.shadows, Quality::Shadows::Off);
  EXPECT_EQ(quality.shadowDistance, 0);
  // The processor is as slow as before, but an explicit choice overrides the automatic decision
  // and brings back hard shadows.
  Controller().SetDeviceQualitySettings(3);
  EXPECT_EQ(quality.shadows, Quality::Shadows::HardOnly);
}

TEST_F(QualityTest, WeakDevicesReduceTheResolutionOfFineScreens) {
  // The limit is a density of 400. Just above it, choice 1 halves both sides, from 1280 x 720 to
  // 640 x 360. Choice 2 keeps the full size, and so does choice 1 at exactly 400.
  quality.screenDensity = 401;
  Controller().SetDeviceQualitySettings(1);
  EXPECT_EQ(quality.Resolution(), Vec2(640, 360));
  Controller().SetDeviceQualitySettings(2);
  EXPECT_EQ(quality.Resolution(), Vec2(1280, 720));
  quality.screenDensity = 400;
  Controller().SetDeviceQualitySettings(1);
  EXPECT_EQ(quality.Resolution(), Vec2(1280, 720));
}

TEST_F(QualityTest, PlayersCanDisableBloodIfTheDeviceCanShowIt) {
  // The stored wish is written before the controller is used, so that it is found there.
  Settings::SetInt("SettingsBlood", 0);
  Controller().SetDeviceQualitySettings(3);
  PlayFrame();
  EXPECT_FALSE(Controller().UseGlobalBlood());
  EXPECT_TRUE(quality.HasKeyword("DECAL_OFF"));
  Controller().SetUseGlobalBlood(true);
  EXPECT_TRUE(quality.HasKeyword("DECAL_ON"));
  Controller().SetDeviceQualitySettings(1);
  EXPECT_FALSE(quality.HasKeyword("DECAL_ON"));
  // At the lowest quality the player's wish has no effect: the decals stay off even when blood is
  // requested again.
  Controller().SetUseGlobalBlood(true);
  EXPECT_TRUE(quality.HasKeyword("DECAL_OFF"));
}

}
