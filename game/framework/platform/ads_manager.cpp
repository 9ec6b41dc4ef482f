/*
 * Plays one rewarded video at a time. ShowRewardedVideo mutes the sound and sets isShowing;
 * HandleShowResult undoes both, then reports to the caller and, if the video was finished, raises
 * the event.
 */
#include "game/framework/platform/ads_manager.h"

#include "engine/sound/sound.h"
#include "engine/time/main_thread.h"

namespace {

constexpr const char* kGameId = "4170238";

}

void AdsManager::Initialize() {
  // The exchange sets IsInit even where adverts aren't supported, so later calls return at once.
  if (std::exchange(IsInit, true) || !Adverts::Supported()) return;
  Adverts::Initialize(kGameId);
}

void AdsManager::ShowRewardedVideo(Ended ended) {
  const bool isReady = Adverts::IsReady(Adverts::kRewardedVideo);
  if (!isReady || isShowing) {
    // Posted, so that the caller gets the result only after this method has returned.
    if (ended) MainThread::Post([ended = std::move(ended)] { ended(false); });
    if (!isReady) OnRewardedVideoIsNotReady.Raise();
    return;
  }
  Log::Write("ShowRewarded");
  Sound::SetVolume(0);
  isShowing = true;
  Adverts::Show(Adverts::kRewardedVideo,
                IfAlive(this, [this, ended](ShowResult result) { HandleShowResult(result, ended); }));
}

void AdsManager::HandleShowResult(ShowResult result, const Ended& ended) {
  // Cleared before the callback runs, so that the callback can request another video.
  isShowing = false;
  Sound::SetVolume(1);
  if (ended) ended(result == ShowResult::Finished);
  switch (result) {
    case ShowResult::Failed:
      return Log::Error("Video failed to show");
    case ShowResult::Skipped:
      return Log::Warning("Video was skipped - Do NOT reward the player");
    case ShowResult::Finished:
      Log::Write("Video completed - Offer a reward to the player");
      OnRewardedVideoFinishedEvent.Raise();
  }
}
