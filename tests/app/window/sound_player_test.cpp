// What players hear when sounds begin, end or play together.
#include "tests/app/window/recorded_sounds.h"

namespace {

using SoundPlayerTest = RecordedSounds;

// Plays clips of constant value through the real sound device and examines the recorded samples.
// Each test sets up looping sources, lets real time pass with Hear, then calls Heard, which ends
// the device and returns the samples. Heard must therefore come last. Because the clips are level,
// changes in the recording come from starting, stopping, mixing and volume control.
TEST_F(SoundPlayerTest, ALoopBeginsAndEndsWithoutAClick) {
  constexpr std::int16_t kLoud = 8000;
  auto& source = Create("Source").Add<AudioSource>();
  source.spatial = false, source.loop = true;
  source.clip = Level(kLoud);
  source.Play();
  Hear(0.3f);
  source.Stop();
  Hear(0.3f);
  const std::vector<int> heard = Heard();
  ASSERT_FALSE(heard.empty());
  int loudest = 0, highestStep = 0;
  for (std::size_t i = 1; i < heard.size(); ++i) {
    loudest = std::max(loudest, heard[i]);
    highestStep = std::max(highestStep, std::abs(heard[i] - heard[i - 1]));
  }
  EXPECT_GT(loudest, kLoud / 2);
  // With a loudest value of 8000, neighbouring samples may differ by less than 160. Starting at
  // full volume would be one step of 8000.
  EXPECT_LT(highestStep, loudest / 50);
  EXPECT_EQ(heard.back(), 0);
}

TEST_F(SoundPlayerTest, ManySoundsTogetherDontDistort) {
  constexpr std::int16_t kLoud = 10000;
  constexpr int kCeiling = 26028;  // 2 decibels below the highest possible value
  const auto clip = Level(kLoud);
  std::array<Ref<AudioSource>, 8> sources;
  for (auto& source : sources) {
    source = &Create("Source").Add<AudioSource>();
    source->loop = true;
    source->clip = clip;
    source->Play();
  }
  Hear(0.5f);
  for (auto& source : sources) source->Owner().SetPosition({2, 0, 0});  // all from the same side
  Hear(0.3f);
  sources.front()->Owner().SetPosition({0, 0, 0});
  for (std::size_t i = 1; i < sources.size(); ++i) sources[i]->Stop();
  Hear(0.6f);
  const std::vector<int> heard = Heard();
  ASSERT_FALSE(heard.empty());
  // The last eighth begins after the other sources have stopped: of about 1.4 seconds it covers
  // 0.18, and the source plays alone for 0.6.
  const int highest = std::ranges::max(heard), alone = heard[heard.size() - heard.size() / 8];
  EXPECT_GT(highest, kLoud * 2);
  EXPECT_LT(highest, kCeiling);
  EXPECT_NEAR(alone, kLoud, kLoud / 50) << "a single source must return to its full volume";
}

TEST_F(SoundPlayerTest, ShotsDontChangeTheMusicsVolume) {
  constexpr std::int16_t kSoft = 3000, kLoud = 20000;
  const auto begin = [&](std::int16_t value, Vec3 place) -> AudioSource& {
    auto& source = Create("Source").Add<AudioSource>();
    source.Owner().SetPosition(place);
    source.loop = true;
    source.clip = Level(value);
    source.Play();
    return source;
  };
  begin(kSoft, {}).spatial = false;
  Hear(0.3f);
  begin(kLoud, {9, 0, 0}).fullUpTo = 10;
  begin(kLoud, {9, 0, 0}).fullUpTo = 10;
  Hear(0.3f);
  const std::vector<int> heard = Heard();
  ASSERT_FALSE(heard.empty());
  const std::size_t late = heard.size() - heard.size() / 8;
  // Samples of both channels alternate, and this index may belong to either. Sorting two
  // neighbours works in both cases, as the shots come from the right and make that side louder.
  const auto [left, right] = std::minmax(heard[late], heard[late + 1]);
  EXPECT_NEAR(left, kSoft, kSoft / 20);  // some of the shots can be heard on the left, too
  EXPECT_GT(right, kLoud);
}

}
