/*
 * Plays rewarded videos one at a time and reports the outcome through events. ShowRewardedVideo
 * mutes the sound and sets isShowing before it starts the video, and HandleShowResult undoes both,
 * whatever the result.
 */
#include "game/framework/services/ads_manager.h"

#include "engine/sound/sound.h"

namespace {

constexpr const char* kGameId = "4170238";

}

void AdsManager::Initialize() {
  // The flag is set even where adverts aren't supported, so later calls return at once.
  if (std::exchange(IsInit, true) || !Adverts::Supported()) return;
  Adverts::Initialize(kGameId);
}

void AdsManager::ShowRewardedVideo() {
  if (!Adverts::IsReady(Adverts::kRewardedVideo)) {
    OnRewardedVideoIsNotReady.Raise();
    return;
  }
  if (isShowing) return;
  Log::Write("ShowRewarded");
  Sound::SetVolume(0);
  isShowing = true;
  Adverts::Show(Adverts::kRewardedVideo,
                IfAlive(this, [this](ShowResult result) { HandleShowResult(result); }));
}

void AdsManager::HandleShowResult(ShowResult result) {
  isShowing = false;
  Sound::SetVolume(1);
  switch (result) {
    case ShowResult::Failed:
      return Log::Error("Video failed to show");
    case ShowResult::Skipped:
      return Log::Warning("Video was skipped - Do NOT reward the player");
    case ShowResult::Finished:
      Log::Write("Video completed - Offer a reward to the player");
      // Raised last, when sound and flag are restored, so a listener can already ask for another
      // video.
      OnRewardedVideoFinishedEvent.Raise();
  }
}
