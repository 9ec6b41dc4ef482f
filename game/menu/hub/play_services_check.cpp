/*
 * Decides whether the game may go on to load, by asking Android through Java calls. Google Play
 * Services are asked first, and their result is turned into a message. Only if there is no message
 * is the Play Games app looked up. The first check that fails opens a dialog and returns false, so
 * the player sees one problem at a time. No result is kept, so a repeated call asks the device
 * again.
 */
#include "game/menu/hub/play_services_check.h"

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "services/device/device.h"
#include "services/device/dialogs.h"
#include "services/device/java.h"

namespace {

constexpr const char* kGameServicesPackage = "com.google.android.play.games";

// The number from Java is cast straight to this type, so these values must stay equal to Google's
// own result codes.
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
  return static_cast<IsPlayServicesAvailableResult>(
      service.Call<int>("isGooglePlayServicesAvailable", CurrentActivity()));
}

// A message for the player. Null if the services can be used.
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
  // Reached for a number that the enum doesn't name, such as 7, because the cast accepts it.
  return "Google Play Services are unavailable.";
}

bool IsPlayGamesInstalled() {
  bool isInstalled = false;
  // If Java throws, isInstalled stays false, so a failed lookup counts as not installed.
  try {
    const auto packages = CurrentActivity().Call<JavaObject>("getPackageManager");
    // Android returns null for a package that is absent or has nothing to launch.
    isInstalled = bool(packages.Call<JavaObject>("getLaunchIntentForPackage", kGameServicesPackage));
  } catch (const JavaError& error) {
    Log::Warning(error.what());
  }
  Log::Write("Is Play Games installed: " + ToText(isInstalled));
  return isInstalled;
}

void OpenStoreOfPlayGames() {
  Device::OpenAddress(std::string("market://details?id=") + kGameServicesPackage);
}

}

bool CheckPlayServicesAvailable() {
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
