/*
 * Prepares the game's services at launch and loads the first scene, either the menu or the
 * tutorial. The load starts only if the check of the Play services succeeds. If it fails, the
 * check is repeated when the game returns from a pause. The scene is held back while the bar fills
 * and the splash screen's time passes. LoadNextScene and the skip button share op, and either can
 * release the scene.
 */
#include "game/menu/hub/splash.h"

#include "engine/storage/settings.h"
#include "engine/time/time.h"
#include "game/account/social/facebook_controller.h"
#include "game/framework/core/tutorial.h"
#include "game/framework/scene/quality_controller.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/hub/loading_contents.h"
#include "game/menu/hub/play_services_check.h"
#include "services/device/device.h"
#include "services/device/game_services.h"

namespace {

constexpr const char* kLaunches = "AllowNotificationsFlag";
constexpr int kMostLaunches = 2;   // at this number, the menu asks for permission to send notifications
constexpr float kLoaded = 0.899f;  // the progress at which a held load waits is just above this

}

void SplashController::OnStart() {
  QualityController::Instance();  // first, because it chooses the settings that suit the device
  Log::Write("Initialize facebook " + FacebookController::Instance()->Description());
  CountLaunches();
  if (View().progress) View().progress->SetSize(0);
  ConfigureGameServices();
  CheckAndLoad();
}

void SplashController::CountLaunches() {
  const int launches = Settings::GetInt(kLaunches);
  // Stops counting at the limit, so the stored number goes from 0 to 1 to 2 and is then no longer
  // written.
  if (launches < kMostLaunches) Settings::SetInt(kLaunches, launches + 1);
}

void SplashController::ConfigureGameServices() {
  GameServices::Configure({.scopes = {"profile"}, .serverCode = true, .idToken = true});
  GameServices::SetDebugLog(Device::Facts().debugBuild);
}

void SplashController::CheckAndLoad() {
  hasError = !CheckPlayServicesAvailable();
  if (!hasError) StartRoutine(LoadNextScene(View().waitTimeSec));
}

void SplashController::WhenPaused(bool paused) {
  // The player may have left to install or update what was missing. Without an error, the load has
  // already been started.
  if (!paused && hasError) CheckAndLoad();
}

Routine SplashController::LoadNextScene(float t) {
  // A load that has begun is never started twice.
  if (op) co_return;
  op = Scenes::LoadHeld(Tutorial::IsDone() ? MainSceneName : TutorSceneName);
  if (const auto bar = View().progress) {
    bar->interactable = false;
    while (op->Progress() < kLoaded) {
      // Stretches the range up to kLoaded over the whole bar, so a progress of 0.45 fills about
      // half of it.
      bar->SetSize(op->Progress() / kLoaded);
      co_await NextFrame();
    }
    co_await NextFrame();
    bar->SetSize(1);
  }
  // Time already spent counts towards t. With t = 3 and 2 seconds gone, one more second is left,
  // and a slow load adds no wait.
  const float rest = t - static_cast<float>(Time::SinceLoad());
  if (rest > 0) co_await Seconds(rest);
  op->Allow();
}

void SplashController::_OnEnable() {
  View().OnSplashBtnSkipClickEvent.Hear(this, &SplashController::OnSplashBtnSkipClick);
  ShowHint();
}

void SplashController::OnSplashBtnSkipClick() {
  if (!op || op->Progress() < kLoaded) return;
  // Ends LoadNextScene, which may still be waiting for the rest of the time and would then release
  // the scene again.
  StopRoutines();
  op->Allow();
}

void SplashController::ShowHint() {
  View().hintText->Get<LocalizationTextUI>()->SetLocalizationKey(AnyHint());
}
