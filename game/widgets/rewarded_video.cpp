/*
 * Offers a rewarded video and runs the caller's action only after it was watched, or shows an
 * alert when none is ready.
 */
#include "game/widgets/rewarded_video.h"

#include "game/framework/platform/ads_manager.h"
#include "game/framework/platform/platform_util.h"
#include "game/framework/texts/localization.h"

void TellNoVideo() {
  using Keys = LocalizationServiceKeys;
  PlatformUtil::ShowAlert(
      "", Localization::GetValue(Keys::advertisingIsNotAvailable, Keys::advertisingIsNotAvailableDefault));
}

void PayByVideo(std::function<void()> watched) {
  if (!Adverts::IsReady(Adverts::kRewardedVideo)) return TellNoVideo();
  AdsManager::Instance()->ShowRewardedVideo([watched = std::move(watched)](bool isWatched) {
    // Otherwise nothing happens, and the caller isn't told.
    if (isWatched) watched();
  });
}
