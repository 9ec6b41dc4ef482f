// The first screen. Checks the services of the device, then loads the tutorial or the menu.
#pragma once

#include "engine/base/event.h"
#include "engine/scene/scenes.h"
#include "engine/ui/scroll_bar.h"
#include "engine/ui/text.h"
#include "game/framework/core/ui_controller.h"

class SplashView : public UIView {
 public:
  Event<> OnSplashBtnSkipClickEvent;
  float waitTimeSec = 4;    // the minimum time for which the screen is shown
  Ref<ScrollBar> progress;  // optional
  Ref<Text> hintText;       // needs a LocalizationTextUI

  void OnSplashBtnSkipClick() { OnSplashBtnSkipClickEvent.Raise(); }
};

class SplashController : public UIController<SplashView> {
 public:
  static constexpr const char* TutorSceneName = "Tutorial";
  static constexpr const char* MainSceneName = "MainScene";

 protected:
  void OnStart() override;
  void _OnEnable() override;
  void WhenPaused(bool paused) override;

 private:
  void CountLaunches();
  void ConfigureGameServices();
  void CheckAndLoad();
  Routine LoadNextScene(float t);
  void OnSplashBtnSkipClick();
  void ShowHint();

  std::optional<HeldLoad> op;  // the load in progress
  bool hasError = false;
};
