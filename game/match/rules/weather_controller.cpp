/*
 * Turns fair weather into a storm over several minutes. At the start, each client remembers the
 * scene's colours, while the master draws a random delay and sends the state to all. After that,
 * each client counts down the delay and advances three progress values by itself, for sky, sun and
 * rain, blending from the remembered colours to the target ones. The number of raindrops follows
 * the rain's progress in a separate, slower step after the frame.
 */
#include "game/match/rules/weather_controller.h"

#include "engine/base/random.h"
#include "engine/picture/air.h"
#include "engine/picture/camera.h"
#include "engine/picture/effects.h"
#include "engine/picture/quality.h"
#include "engine/scene/template.h"
#include "engine/time/time.h"
#include "game/framework/scene/quality_controller.h"
#include "game/framework/scene/scene_controller.h"
#include "services/rooms/client.h"
#include "services/rooms/network_view.h"

namespace {

constexpr int kViewId = 666666;                                             // the same for all players
// From 0, the sky takes 200 seconds. The sun starts to change after 120 and is done at 170; the
// rain starts after 150 and is done at 250.
constexpr float kSkySpeed = 0.005f, kSunSpeed = 0.02f, kRainSpeed = 0.01f;  // progress per second
constexpr float kSunFrom = 0.6f, kRainFrom = 0.75f;  // the progress of the sky at which these start to change
constexpr float kAlmostThere = 0.995f;               // leaves a small step, which applies the values
constexpr float kCountEvery = 0.05f;                 // seconds
constexpr int kFewestDrops = 10;

constexpr const char* kClear = "_Lerp_Layer_4";  // 1: no clouds
constexpr const char* kTint = "_ColorTint";

// The two keywords are opposites and must be switched together. They are set on the shared quality
// settings, which is why WhenDisabled has to switch them back.
void AllowColors(bool allow) {
  Quality::Shared().SetKeyword("AMBIENTCOLOR_ON", allow);
  Quality::Shared().SetKeyword("AMBIENTCOLOR_OFF", !allow);
}

}

void WeatherController::WhenCreated() {
  AllowColors(true);
  if (View()) View()->SetId(kViewId);
}
void WeatherController::WhenDisabled() {
  AllowColors(false);
}

void WeatherController::ListCalls(CallList& calls) {
  calls.Add("SyncWeather", &WeatherController::SyncWeather, From::Controller);
}

void WeatherController::WhenStarted() {
  // Without a template, the references stay empty, and FollowCamera and AfterFrame skip the rain.
  if (rainTemplate) {
    SceneObject& rain = Instantiate(*rainTemplate);
    _rainTransform = &rain;
    particleRender = rain.GetBelow<ParticleRenderer>(true);
    particleSystem = rain.GetBelow<Particles>(true);
  }
  // Needed on every client, so it comes before the master check. It must also run before the first
  // Show method, which would overwrite the values to be remembered.
  RememberFairWeather();
  if (!Rooms::IsMaster()) return;
  RollStart();
  Sync();  // informs players who are already in the room
}

void WeatherController::RememberFairWeather() {
  if (DirectionLight) curColorSun = DirectionLight->color, curIntensitySun = DirectionLight->intensity;
  if (Sky) sky_ = Sky->OwnMaterial();
  if (sky_) curColorSky = sky_->GetColor(kTint);
  Air& air = Air::Current();
  curColorFog = air.fogColor;
  curDensityFog = air.fogDensity;
  // The equator takes over the old sky colour, so this must precede the next line, which replaces
  // that colour with white.
  air.ambientEquator = air.ambientSky;
  air.ambientSky = air.ambientGround = Color::White;
  air.threeColors = true;
}

// One match in 33 begins in the middle of a storm.
void WeatherController::RollStart() {
  Random& random = Random::Shared();
  const int roll = random.Between(0, 32);
  if (roll == 0) {
    lerp4 = lerpSun = lerpRain = kAlmostThere;
  } else {
    // Rolls 1 to 15 wait at most 299 seconds, rolls 16 to 32 up to 599.
    timerStart = static_cast<float>(random.Between(50, roll < 16 ? 299 : 599));
  }
}

void WeatherController::EachFrame() {
  timerStart = std::max(0.0f, timerStart - Time::FrameTime());
  if (timerStart <= 0) Advance(Time::FrameTime());
  FollowCamera();
}

// First, the clouds close. Then it gets dark, and finally it rains.
void WeatherController::Advance(float seconds) {
  // Returns whether the value changed, so finished parts are no longer applied each frame. The cap
  // makes the last step land exactly on 1, which shows the pure target values.
  const auto advance = [seconds](float& progress, float speed) {
    if (progress >= 1) return false;
    progress = std::min(progress + speed * seconds, 1.0f);
    return true;
  };
  if (advance(lerp4, kSkySpeed)) ShowSky();
  // Once set, these flags stay set. Sync doesn't send them, because they follow from lerp4.
  rainStart |= lerp4 > kRainFrom;
  sunStart |= lerp4 > kSunFrom;
  if (rainStart && advance(lerpRain, kRainSpeed)) ShowRain();
  if (sunStart && advance(lerpSun, kSunSpeed)) ShowSun();
}

void WeatherController::ShowSky() {
  // The material counts the other way round: a progress of 0.25 gives 0.75.
  if (sky_) sky_->SetFloat(kClear, 1 - lerp4);
  Air::Current().fogColor = Lerp(curColorFog, targetColorFog, lerp4);
}

void WeatherController::ShowRain() {
  Air::Current().fogDensity = Lerp(curDensityFog, targetDensityFog, lerpRain);
}

void WeatherController::ShowSun() {
  if (DirectionLight) {
    DirectionLight->color = Lerp(curColorSun, targetColorSun, lerpSun);
    DirectionLight->intensity = Lerp(curIntensitySun, targetIntensitySun, lerpSun);
  }
  if (sky_) sky_->SetColor(kTint, Lerp(curColorSky, targetColorSky, lerpSun));
  // White must match what RememberFairWeather sets, or the ambient light would jump when the sun
  // starts to change.
  Air::Current().ambientSky = Lerp(Color::White, targetAmbientSkyColor, lerpSun);
  Air::Current().ambientGround = Lerp(Color::White, targetFixShadowColor, lerpSun);
}

void WeatherController::FollowCamera() {
  const Camera* camera = SceneController::View();
  if (!camera || !rainStart || !_rainTransform) return;
  const SceneObject& eyes = camera->Owner();
  const Quat turn = eyes.Rotation();
  // Keeps only the turn around the vertical axis, so the rain doesn't tilt when the camera looks
  // up or down. Dropping x and z shortens the quaternion, hence the normalization.
  _rainTransform->SetPose(eyes.Position(), glm::normalize(Quat(turn.w, 0, turn.y, 0)));
}

void WeatherController::AfterFrame() {
  if (timer > 0) {
    timer -= Time::FrameTime();
    return;
  }
  timer = kCountEvery;
  if (particleSystem && particleRender) UpdateDrops();
}

void WeatherController::UpdateDrops() {
  if (rainStart) {
    // The progress counts twice, through the curve and as a factor. With a maximum of 2000, a
    // curve value of 1 and a progress of 0.5, there are 1000 drops.
    const float most = static_cast<float>(maxCountParticle) * CountParticleControlLine.At(lerpRain);
    curCount = static_cast<int>(most * lerpRain);
    // While the renderer is still off, oldCount stays behind, so the limit is applied in the next
    // pass after it was switched on.
    if (particleRender->Enabled() && curCount != oldCount) {
      const float share = QualityController::Instance()->ParticleVFXLimit();
      // With a share of 0.5, 1000 drops become 510. The addition keeps some rain even if the share
      // rounds down to 0.
      particleSystem->maximum = static_cast<int>(static_cast<float>(curCount) * share) + kFewestDrops;
      oldCount = curCount;
    }
  }
  // Continues only if the renderer's state has to change, so playing or pausing happens once per
  // switch.
  if ((curCount > 0) == particleRender->Enabled()) return;
  particleRender->SetEnabled(curCount > 0);
  curCount > 0 ? particleSystem->Play(false) : particleSystem->Pause(false);
}

void WeatherController::Sync() {
  Call(&WeatherController::SyncWeather, To::All, Kept::Yes, timerStart, lerp4, lerpSun, lerpRain);
}

// Sets each value slightly too low, because the next frame only shows values that still change.
void WeatherController::SetData(float start, float sky, float sun, float rain) {
  constexpr float kStepBack = 0.005f;
  timerStart = start;
  // A value of 1 would count as finished and never be shown. As 0.995 it is still advancing, and
  // the sky gets back to 1 within a second.
  lerp4 = sky - kStepBack;
  lerpSun = sun - kStepBack;
  lerpRain = rain - kStepBack;
}

void WeatherController::StartNowEvent() {
  // Only skips the rest of the delay: the weather still changes gradually, beginning with the next
  // frame.
  timerStart = 0;
}

bool WeatherController::SplashesAt(Vec3 ground) const {
  constexpr float kHalfRain = 0.5f, kRoof = 2;  // metres
  // Looks for a roof from 2 metres above the ground. If the weather started from 0, half the rain
  // is reached about 200 seconds after the delay.
  return splashes && lerpRain > kHalfRain && !Air::Current().roofs.IsAbove(ground + kUp * kRoof);
}
