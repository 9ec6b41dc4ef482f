/*
 * Checks on the splash screen that the device has the Google services the game needs, then loads
 * the next scene behind a progress bar. OnStart prepares everything and calls CheckAndLoad last,
 * which either starts LoadNextScene or leaves hasError set. In the second case the player sees a
 * dialog, and WhenPaused repeats the check when the game is resumed. The load is held until
 * LoadNextScene or the skip button allows it; both share op.
 */
#include "game/framework/screens/splash.h"

#include "engine/base/random.h"
#include "engine/storage/settings.h"
#include "engine/time/time.h"
#include "game/backend/social/facebook_controller.h"
#include "game/framework/services/localization_text.h"
#include "services/device/device.h"
#include "services/device/dialogs.h"
#include "services/device/game_services.h"
#include "services/device/java.h"

namespace {

constexpr const char* kLaunches = "AllowNotificationsFlag";
constexpr int kMostLaunches = 2;  // the menu then asks whether it may send notifications
constexpr const char* kTutorialComplete = "TutorialComplete";
constexpr const char* kGameServicesPackage = "com.google.android.play.games";
constexpr float kLoaded = 0.899f;  // a held load stops just above
constexpr int kHints = 6;

enum class IsPlayServicesAvailableResult {
  Success = 0,
  ServiceMissing = 1,
  UpdateServiceRequired = 2,
  ServiceDisabled = 3,
  ServiceInvalid = 9,
  ServiceUpdating = 18,
};

JavaObject CurrentActivity() {
  return JavaClass(Java::kPlayerClass).StaticField<JavaObject>("currentActivity");
}

IsPlayServicesAvailableResult AskPlayServices() {
  const auto service =
      JavaClass("com.google.android.gms.common.GoogleApiAvailability").CallStatic<JavaObject>("getInstance");
  // The cast may give a value that the enum doesn't list. FaultOf covers those with the general
  // message after its switch.
  return static_cast<IsPlayServicesAvailableResult>(
      service.Call<int>("isGooglePlayServicesAvailable", CurrentActivity()));
}

// None when they can be used.
const char* FaultOf(IsPlayServicesAvailableResult result) {
  switch (result) {
    case IsPlayServicesAvailableResult::Success:
      return nullptr;
    case IsPlayServicesAvailableResult::ServiceMissing:
      return "Google Play Services are missing on your device.";
    case IsPlayServicesAvailableResult::UpdateServiceRequired:
      return "Please update your Google Play Services.";
    case IsPlayServicesAvailableResult::ServiceDisabled:
      return "Google Play Services disabled on your device.";
    case IsPlayServicesAvailableResult::ServiceInvalid:
      return "Google Play Services are invalid.";
    case IsPlayServicesAvailableResult::ServiceUpdating:
      return "Google Play Services are updating.";
  }
  return "Google Play Services are unavailable.";
}

bool IsPlayGamesInstalled() {
  bool isInstalled = false;
  try {
    const auto packages = CurrentActivity().Call<JavaObject>("getPackageManager");
    // Android returns null for a package that it can't launch, which makes this false. If a Java
    // call throws, the flag keeps its false and the application counts as missing.
    isInstalled = bool(packages.Call<JavaObject>("getLaunchIntentForPackage", kGameServicesPackage));
  } catch (const JavaError& error) {
    Log::Warning(error.what());
  }
  Log::Write("Is Play Games installed: " + ToText(isInstalled));
  return isInstalled;
}

void OpenStoreOfPlayGames() {
  // The market scheme leads to the application's page in the device's store.
  Device::OpenAddress(std::string("market://details?id=") + kGameServicesPackage);
}

}

void SplashController::OnStart() {
  UIController::OnStart();
  _curDevicePerforms = QualityController::Instance()->GetDevicePerforms();  // made here, before all else
  Log::Write("Initialize facebook " + FacebookController::Instance()->Description());
  CountLaunches();
  if (View().progress) View().progress->SetSize(0);
  ConfigureGameServices();
  CheckAndLoad();
}

void SplashController::CountLaunches() {
  const int launches = Settings::GetInt(kLaunches);
  // Counting stops at the limit: from 0, two launches store 1 and 2, and later ones write nothing.
  if (launches < kMostLaunches) Settings::SetInt(kLaunches, launches + 1);
}

void SplashController::ConfigureGameServices() {
  GameServices::Configure({.scopes = {"profile"}, .serverCode = true, .idToken = true});
  // The services write their detailed log in debug builds only.
  GameServices::SetDebugLog(Device::Facts().debugBuild);
}

void SplashController::CheckAndLoad() {
  hasError = !CheckPlayServicesAvailable();
  // hasError has to be up to date first, because WhenPaused relies on it to tell a failed check
  // from a load that is already running.
  if (!hasError) StartRoutine(LoadNextScene(View().waitTimeSec));
}

void SplashController::WhenPaused(bool paused) {
  // The player may come back from the store or the settings with the fault repaired, so the check
  // runs again without a restart.
  if (!paused && hasError) CheckAndLoad();
}

bool SplashController::CheckPlayServicesAvailable() {
  // Play Services come first, so at most one dialog is shown for each check. Only the missing Play
  // Games application gets a button that leads to the store.
  if (const char* fault = FaultOf(AskPlayServices())) {
    Device::ShowMessage("Error", fault);
    return false;
  }
  Log::Write("IsPlayServicesAvailableResult.Success");
  if (IsPlayGamesInstalled()) return true;
  Device::ShowMessage("Error", "Google Play Games application is missing on your device. Please install it.",
                      "Install", OpenStoreOfPlayGames);
  return false;
}

Routine SplashController::LoadNextScene(float t) {
  // A second call must not start another load while one exists.
  if (op) co_return;
  // The tutorial is loaded at each launch until its completion has been stored.
  op = Scenes::LoadHeld(Settings::GetInt(kTutorialComplete) != 0 ? MainSceneName : TutorSceneName);
  if (const auto bar = View().progress) {
    bar->interactable = false;
    while (op->Progress() < kLoaded) {
      // Scaled by the point where a held load stops, so that the bar can fill up: a progress of
      // 0.45 shows about half.
      bar->SetSize(op->Progress() / kLoaded);
      co_await NextFrame();
    }
    co_await NextFrame();
    bar->SetSize(1);
  }
  // The splash stays for at least t seconds, counted from the load and not from here. With t at 5,
  // a load ready after 3 seconds waits 2 more, and one ready after 6 doesn't wait.
  const float rest = t - static_cast<float>(Time::SinceLoad());
  if (rest > 0) co_await Seconds(rest);
  op->Allow();
}

void SplashController::_OnEnable() {
  UIController::_OnEnable();
  // _OnDisable must remove exactly this handler, or enabling the screen again would add it twice.
  View().OnSplashBtnSkipClickEvent.Add(this, &SplashController::OnSplashBtnSkipClick);
  ShowHint();
}

void SplashController::_OnDisable() {
  UIController::_OnDisable();
  View().OnSplashBtnSkipClickEvent.Remove(this, &SplashController::OnSplashBtnSkipClick);
}

void SplashController::OnSplashBtnSkipClick() {
  // Ignored while nothing is loading, as after a failed check, and until the scene is ready.
  if (!op || op->Progress() < kLoaded) return;
  // Ends the wait in LoadNextScene, which then never reaches its own Allow, so the next line has
  // to do it.
  StopRoutines();
  op->Allow();
}

void SplashController::ShowHint() {
  // The two zeros are fixed, so 3 gives preload_hint_003. A number of two digits would make a key
  // that is one character longer.
  View().hintText->Get<LocalizationTextUI>()->SetLocalizationKey("preload_hint_00" +
                                                                 ToText(Random::Shared().Between(1, kHints)));
}
