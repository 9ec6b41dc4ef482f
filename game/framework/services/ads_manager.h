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
  // `ended` always comes, once and later: whether it was watched to the end. It is for whoever asked; the
  // events are for all.
  using Ended = std::function<void(bool watched)>;
  void ShowRewardedVideo(Ended ended = {});
  bool IsShowing() const { return isShowing; }
  void SetIsShowing(bool value) { isShowing = value; }  // by those who show placements of their own

 private:
  void HandleShowResult(ShowResult result, const Ended& ended);
  bool isShowing = false, IsInit = false;
};
