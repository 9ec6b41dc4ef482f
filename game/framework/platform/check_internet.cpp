/*
 * Probes one web address at a time and keeps the latest result as the online state. EachFrame
 * starts Probe when a check is due or forced, Probe waits for the answer or the timeout, and
 * Report stores the result and raises one of the two events. CheckInternet sends nothing itself:
 * it answers from the stored state and can ask for an earlier probe.
 */
#include "game/framework/platform/check_internet.h"

#include "engine/base/random.h"
#include "game/framework/console/console.h"
#include "game/framework/platform/orvanta_sdk_binding.h"
#include "services/addresses.h"
#include "services/device/device.h"

namespace {

constexpr double kInterval = 2;  // seconds
constexpr const char* kUsage =
    "For enable output status of Connection enter: \"showInternetStatus 1\" \n"
    "For disable output status of Connection enter: \"showInternetStatus 0\" ";

}

void CheckInternetService::OnCreate() {
  Console::RegisterCommand(
      "showInternetStatus", [this](const auto& words) { return ShowStatus(words); }, "Show Internet Status");
}

void CheckInternetService::OnReleaseResource() {
  Console::UnRegisterCommand("showInternetStatus");
}

std::string CheckInternetService::ShowStatus(const std::vector<std::string>& words) {
  if (words.size() < 2) return kUsage;
  if (words[1] != "0" && words[1] != "1") return std::string("ERROR!!!\nUsage: ") + kUsage;
  showconnectionStatus = words[1] == "1";
  return std::string("showconnectionStatus set to ") + (showconnectionStatus ? "true" : "false");
}

void CheckInternetService::WhenStarted() {
  urlIndex =
      static_cast<std::size_t>(Random::Shared().Below(0, static_cast<int>(Addresses::Probes().size())));
  OrvantaSdkBinding::Instance().OVStartNetworkStateNotification();
  // Makes the first frame probe at once instead of waiting for the interval to pass.
  _forceCheck = true;
}

void CheckInternetService::EachFrame() {
  // The interval runs from the start of one probe to the start of the next. A probe may wait 5
  // seconds, longer than the interval, so _pingInWork is what keeps two from overlapping.
  const bool isDue = Time::RealNow() - lastProbe > kInterval || _forceCheck;
  if (!isDue || _pingInWork) return;
  lastProbe = Time::RealNow();
  _forceCheck = false;
  StartRoutine(Probe());
}

void CheckInternetService::CheckInternet(const std::function<void()>& OnSuccess,
                                         const std::function<void()>& OnFail, bool isForceCheck) {
  _forceCheck = isForceCheck;
  timeout = isForceCheck ? kShortPatience : kPatience;
  // Corrects the stored state before the answer is chosen, so OnFail is called here even if the
  // last probe succeeded.
  if (!Device::Facts().networkReachable) {
    _isInternetAvailable = false;
    _forceCheck = true;
    timeout = kShortPatience;
  }
  const auto& answer = _isInternetAvailable ? OnSuccess : OnFail;
  if (answer) answer();
}

// Uses the next address after a failure, and the same one again after a success.
Routine CheckInternetService::Probe() {
  _pingInWork = true;
  const double start = Time::RealNow();
  HttpRequest request{.address = Addresses::Probes()[urlIndex]};
  HttpCall call = Http::Send(request);
  // Reads timeout each time the condition is tested, so CheckInternet can change the patience of a
  // probe that is already running.
  co_await Until([&] { return call.Done() || Time::RealNow() - start > timeout; });
  const bool isGood = call.Done() && call.Answer().error.empty() && call.Answer().status < 400;
  // The modulo wraps around: with three addresses, a failure at index 2 leads back to 0.
  if (!isGood) urlIndex = (urlIndex + 1) % Addresses::Probes().size();
  _pingInWork = false;
  Report(isGood, call.Answer().isUntrusted);
}

void CheckInternetService::Report(bool isAvailable, bool isUntrusted) {
  _isInternetAvailable = isAvailable;
  if (showconnectionStatus) {
    Log::Warning(isAvailable ? "CheckInternetService::OnInternetConnectionAppear Internet connection appear"
                             : "CheckInternetService::OnInternetConnectionLost Internet connection lost");
  }
  isAvailable ? onInternetConnectionAppear.Raise() : onInternetConnectionLost.Raise(isUntrusted);
}
