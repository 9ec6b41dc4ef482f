/*
 * Follows a rewarded video that is not ready, skipped or watched to its end. The callbacks write
 * into one string, which checks their order along with their number.
 */
#include "game/framework/platform/ads_manager.h"

#include "engine/sound/sound.h"
#include "services/panels/panel.h"
#include "tests/support/world_test.h"

namespace {

TEST_F(WorldTest, OnlyAWatchedVideoIsRewarded) {
  AdsManager& ads = *AdsManager::Instance();
  std::string heard;
  ads.OnRewardedVideoFinishedEvent.Add([&] { heard += "reward "; });
  ads.OnRewardedVideoIsNotReady.Add([&] { heard += "not ready "; });
  const auto say = [&](bool watched) { heard += watched ? "watched " : "freed "; };
  ads.ShowRewardedVideo(say);
  PlayFrame();
  EXPECT_EQ(std::exchange(heard, ""), "not ready freed ");

  ads.Initialize();
  PlayFrame();
  Sound::SetVolume(0.5f);
  ads.ShowRewardedVideo(say);
  ads.ShowRewardedVideo(say);
  PlayFrame();
  EXPECT_EQ(std::exchange(heard, ""), "freed ");  // another video is already running
  EXPECT_EQ(Sound::Volume(), 0);
  Panel::Top()->Choose(0);  // "Skip"
  PlayFrame();
  EXPECT_EQ(std::exchange(heard, ""), "freed ");
  EXPECT_FALSE(ads.IsShowing());
  EXPECT_EQ(Sound::Volume(), 1);

  ads.ShowRewardedVideo(say);
  // Nothing is chosen on the panel this time, so the video runs to its end; the callback comes
  // before the reward event.
  Play(6);
  EXPECT_EQ(heard, "watched reward ");
}

}
