// Rewarded videos. While one runs the game is silent.
#pragma once

#include "engine/base/event.h"
#include "game/framework/core/singletons.h"
#include "services/adverts/adverts.h"

class AdsManager : public DontDestroyMonoSingleton<AdsManager> {
 public:
  Event<> OnRewardedVideoFinishedEvent;  // watched to the end: grant the reward
  Event<> OnRewardedVideoIsNotReady;

  void Initialize();  // once; the store's readiness starts it
  void ShowRewardedVideo();
  bool IsShowing() const { return isShowing; }
  void SetIsShowing(bool value) { isShowing = value; }  // by those who show placements of their own

 private:
  void HandleShowResult(ShowResult result);
  bool isShowing = false, IsInit = false;
};
