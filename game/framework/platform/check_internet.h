// Checks every two seconds whether the internet can be reached.
#pragma once

#include "engine/base/event.h"
#include "engine/net/http.h"
#include "game/framework/core/singletons.h"

class CheckInternetService : public DontDestroyMonoSingleton<CheckInternetService> {
 public:
  // Raised after every check, even if the result hasn't changed.
  Event<> onInternetConnectionAppear;
  Event<bool> onInternetConnectionLost;  // true if the server's certificate isn't trusted

  bool IsInternetAvailable() const { return _isInternetAvailable; }
  // Calls one of the two functions immediately, depending on the result of the last check.
  void CheckInternet(const std::function<void()>& OnSuccess, const std::function<void()>& OnFail,
                     bool isForceCheck);

 protected:
  void OnCreate() override;
  void OnReleaseResource() override;
  void WhenStarted() override;
  void EachFrame() override;

 private:
  Routine Probe();
  void Report(bool isAvailable, bool isUntrusted);
  std::string ShowStatus(const std::vector<std::string>& words);

  bool _isInternetAvailable = false, showconnectionStatus = false, _pingInWork = false, _forceCheck = false;
  static constexpr double kPatience = 5, kShortPatience = 2;  // seconds
  double timeout = kPatience, lastProbe = 0;
  std::size_t urlIndex = 0;
};
