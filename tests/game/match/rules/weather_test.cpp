// A storm begins at the same time for all players.
#include "engine/picture/air.h"
#include "engine/picture/camera.h"
#include "engine/picture/effects.h"
#include "engine/scene/find.h"
#include "engine/scene/template.h"
#include "game/framework/core/app_controller.h"
#include "game/framework/scene/quality_controller.h"
#include "game/match/rules/weather_controller.h"
#include "services/rooms/network_view.h"
#include "tests/support/two_games.h"

namespace {

// Sets up a sky, a sun and a camera, but leaves the weather to AddWeather, because the test with
// two players has to meet in a room first. The sun at 2 and the fog at 0.01 are the values of fine
// weather, from which a storm moves towards the targets set in AddWeather.
class WeatherTest : public TwoGames {
 protected:
  WeatherTest() {
    QualityController::Instance()->SetDeviceQualitySettings(5);
    sky.SetMaterial(std::make_shared<Material>());
    sun.intensity = 2;
    Air::Current().fogDensity = 0.01f;
    AppController::Instance()->SetPlayerCamera(&eyes.Add<Camera>());
  }
  void AddWeather() {
    SceneObject& object = Create("Weather");
    // The object stays inactive until all fields are set, so that the controller doesn't start
    // without its sky, sun or rain.
    object.SetActive(false);
    object.Add<NetworkView>();
    weather = &object.Add<WeatherController>();
    weather->rainTemplate = std::make_shared<Template>([](SceneObject& root) {
      root.Add<Particles>();
      root.Add<ParticleRenderer>();
    });
    weather->CountParticleControlLine = Curve::Line(0, 1, 1, 1);
    weather->targetDensityFog = 0.03f;
    weather->targetIntensitySun = 1;
    weather->Sky = &sky;
    weather->DirectionLight = &sun;
    object.SetActive(true);
  }
  // High values mean a clear sky, and 0 means that the clouds have closed.
  float Clear() const { return sky.SharedMaterial()->GetFloat("_Lerp_Layer_4"); }
  // Counts no drops while the renderer is off, whatever the maximum says. The rain must exist
  // already, as neither search is checked for null.
  static int Drops() { return Find<ParticleRenderer>()->Enabled() ? Find<Particles>()->maximum : 0; }

  WeatherController* weather = nullptr;
  MeshRenderer& sky = Create("Sky").Add<MeshRenderer>();
  Light& sun = Create("Sun").Add<Light>();
  SceneObject& eyes = Create("Eyes");
};

TEST_F(WeatherTest, StepsSplashOnOpenGroundInTheRain) {
  AddWeather();
  PlayFrame();
  // The roof spans 10 to 20 in x and z, with its top at 3 m. So {15, 0, 15} is sheltered, while
  // {15, 3, 15} lies on top of it.
  Air::Current().roofs.Add({10, 2.7f, 10}, {20, 3, 20});
  EXPECT_FALSE(weather->SplashesAt({0, 0, 0}));
  // The first value is the wait in seconds, and the others are the progress of clouds, darkness
  // and rain. This is a storm in full strength without any wait.
  weather->SetData(0, 1, 1, 1);
  PlayFrame();
  EXPECT_TRUE(weather->SplashesAt({0, 0, 0}));
  EXPECT_FALSE(weather->SplashesAt({15, 0, 15}));
  EXPECT_TRUE(weather->SplashesAt({15, 3, 15})) << "rain must splash on the roof";
}

TEST_F(WeatherTest, FirstCloudsCloseThenItGetsDarkThenItRains) {
  AddWeather();
  PlayFrame();
  weather->SetData(1, 0, 0, 0);
  const float before = Clear();
  // Ends just before the wait of one second is over, so nothing may have changed yet.
  WorldTest::Play(0.9f);
  EXPECT_EQ(Clear(), before);
  const Air& air = Air::Current();
  struct Moment {
    float until, clear, sun, fog;
    bool rains;
  };
  float now = 0;
  // Each row is a moment in seconds, counted from here. At 145 s the sun is halfway from 2 to 1
  // while the fog is still at 0.01; at 200 s the sun has reached 1, and the fog is halfway from
  // 0.01 to 0.03.
  for (const auto& [until, clear, light, fog, rains] : {Moment{100, 0.5f, 2, 0.01f, false},
                                                        {145, 0.275f, 1.5f, 0.01f, false},
                                                        {200, 0, 1, 0.02f, true},
                                                        {255, 0, 1, 0.03f, true}}) {
    SCOPED_TRACE(until);
    // Plays only the time since the last row, for example 145 - 100 = 45 s.
    WorldTest::Play(until - now);
    now = until;
    EXPECT_NEAR(Clear(), clear, 0.02f);
    EXPECT_NEAR(sun.intensity, light, 0.06f);
    EXPECT_NEAR(air.fogDensity, fog, 0.001f);
    EXPECT_EQ(Drops() > 0, rains);
  }
  EXPECT_EQ(Drops(), 510);
  eyes.SetPosition({3, 2, 1});
  PlayFrame();
  EXPECT_EQ(Find<Particles>()->Owner().Position(), Vec3(3, 2, 1));
  AppController::Instance()->SetPlayerCamera(nullptr);  // the player is dead and sees their killer
  SceneObject& killCamera = Create("KillCamera");
  killCamera.tag = "MainCamera";
  killCamera.SetPosition({30, 2, 1});
  killCamera.Add<Camera>();
  PlayFrame();
  // Without a player camera, the rain must move to the one tagged as the main camera, or it would
  // go on falling where the player died.
  EXPECT_EQ(Find<Particles>()->Owner().Position(), Vec3(30, 2, 1));
}

// Both games run this same body, and isAnn tells them apart.
TEST_F(WeatherTest, AllPlayersHaveTheMastersWeather) {
  MeetInRoom();
  AddWeather();
  Play(0.1f);
  const float clear = Clear();
  Play(2);
  const bool isStorm = Clear() < 0.01f;  // one of 33 matches begins with a storm
  EXPECT_TRUE(isStorm || Clear() == clear)
      << "the clouds must not change before Ann, the master, changes them";
  if (isAnn) {
    weather->SetData(0, 1, 1, 1);
    weather->Sync();
  }
  Play(2);
  // Both games expect the storm, although only Ann has set it, so the other one must have received
  // it through Sync.
  EXPECT_EQ(Clear(), 0);
  EXPECT_NEAR(sun.intensity, 1, 0.01f);
  EXPECT_EQ(Drops(), 510);
  if (isAnn) {  // ends the storm for a minute
    weather->SetData(60, 0, 0, 0);
    weather->Sync();
  } else {
    weather->Sync();  // only the master can change the weather of others
  }
  Play(1);
  if (isAnn) weather->StartNowEvent();
  Play(1);
  // The two games must differ at the end: the sky is still clear for Ann, but not for the other
  // player.
  EXPECT_EQ(Clear() > 0.9f, isAnn);
}

}
