// Shows rewarded videos. The game is silent while a video plays.
#pragma once

#include "engine/base/event.h"
#include "game/framework/core/singletons.h"
#include "services/adverts/adverts.h"

class AdsManager : public DontDestroyMonoSingleton<AdsManager> {
 public:
  Event<> OnRewardedVideoFinishedEvent;  // watched to the end: grant the reward
  Event<> OnRewardedVideoIsNotReady;

  void Initialize();  // called when the store is ready; ignored after the first call
  // Always calls `ended` exactly once, after this method has returned. `watched` is true if the video was
  // played to the end. Use `ended` for the result of your own request; the events above report every video.
  using Ended = std::function<void(bool watched)>;
  void ShowRewardedVideo(Ended ended = {});
  bool IsShowing() const { return isShowing; }
  void SetIsShowing(bool value) { isShowing = value; }  // set by code that shows adverts of its own

 private:
  void HandleShowResult(ShowResult result, const Ended& ended);
  bool isShowing = false, IsInit = false;
};
