/*
 * Asks for a rewarded video before the service is initialized, then skips one and watches another
 * to its end, and checks which events are raised.
 */
#include "game/framework/services/ads_manager.h"

#include "engine/sound/sound.h"
#include "services/panels/panel.h"
#include "tests/support/world_test.h"

namespace {

TEST_F(WorldTest, OnlyAWatchedVideoIsRewarded) {
  AdsManager& ads = *AdsManager::Instance();
  std::string heard;
  ads.OnRewardedVideoFinishedEvent.Add([&] { heard += "reward "; });
  ads.OnRewardedVideoIsNotReady.Add([&] { heard += "not ready "; });
  ads.ShowRewardedVideo();
  // The exchange empties the record, so the later checks see only new events.
  EXPECT_EQ(std::exchange(heard, ""), "not ready ");

  ads.Initialize();
  PlayFrame();
  Sound::SetVolume(0.5f);
  ads.ShowRewardedVideo();
  // The repeated request must not queue another video: one "Skip" ends the showing.
  ads.ShowRewardedVideo();
  PlayFrame();
  EXPECT_EQ(Sound::Volume(), 0);
  Panel::Top()->Choose(0);  // "Skip"
  PlayFrame();
  EXPECT_EQ(heard, "");
  EXPECT_FALSE(ads.IsShowing());
  EXPECT_EQ(Sound::Volume(), 1);

  ads.ShowRewardedVideo();
  Play(6);
  EXPECT_EQ(heard, "reward ");
}

}
