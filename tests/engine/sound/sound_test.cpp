/*
 * Checks how long sounds run, when they fall silent, how mixer levels affect them and how a clip's
 * length is read. The fixture's source plays a clip of one second, and Play with a number of
 * seconds lets time pass. Sound::Voices holds what is playing at the moment, so a test can count
 * the voices or ask for the loudness of one.
 */
#include "engine/sound/sound.h"

#include "engine/base/text.h"
#include "engine/scene/find.h"
#include "engine/time/time.h"
#include "tests/support/world_test.h"

namespace {

class SoundTest : public WorldTest {
 protected:
  std::shared_ptr<AudioClip> second = std::make_shared<AudioClip>(1.0f, 88200);
  AudioSource& source = Create("Source").Add<AudioSource>();
};

// Builds a small WAV file that lasts `bytes` / `bytesPerSecond` seconds. Format fields that don't
// matter here are filled with ones.
std::string Wav(std::uint32_t bytesPerSecond, std::uint32_t bytes) {
  const auto number = [](std::uint32_t value) {
    return std::string(reinterpret_cast<const char*>(&value), 4);
  };
  // The junk chunk has 3 bytes and one more as padding, since chunks begin at even positions. A
  // reader that doesn't skip the padding misses "data".
  return "RIFF" + number(36 + bytes) + "WAVEfmt " + number(16) + std::string(8, '\1') +
         number(bytesPerSecond) + std::string(4, '\1') + "junk" + number(3) + std::string(4, '\0') + "data" +
         number(bytes) + std::string(bytes, '\0');
}

}

TEST_F(SoundTest, ASoundRunsOnRealTimeAndEnds) {
  source.clip = second;
  Time::SetScale(0);
  source.Play();
  Play(0.9f);
  EXPECT_TRUE(source.IsPlaying());
  Play(0.2f);
  EXPECT_FALSE(source.IsPlaying());

  // At double pitch, the clip takes 0.5 seconds.
  source.pitch = 2;
  source.Play();
  Play(0.6f);
  EXPECT_FALSE(source.IsPlaying());

  source.loop = true;
  source.Play();
  source.PlayOnce(second);
  Play(5);
  // The looping voice goes on, while the one from PlayOnce has ended.
  EXPECT_EQ(Sound::Voices().size(), 1u);
  source.Stop();
  EXPECT_FALSE(source.IsPlaying());
}

TEST_F(SoundTest, HiddenObjectsAreSilent) {
  source.clip = second;
  source.playsAtStart = true;
  source.Play();
  source.Owner().SetActive(false);
  EXPECT_FALSE(source.IsPlaying());
  source.Play();
  source.PlayOnce(second);
  EXPECT_FALSE(source.IsPlaying());
  // The calls made while the object was hidden are lost. `playsAtStart` is what starts the sound
  // again here.
  source.Owner().SetActive(true);
  EXPECT_TRUE(source.IsPlaying());
}

TEST_F(SoundTest, TheMasterMixerSetsTheLoudness) {
  const auto mixer = Resources::Load<Mixer>("Sounds/Mixers/MasterMixer");
  ASSERT_TRUE(mixer);
  source.output = mixer->Group("SoundFX");
  ASSERT_TRUE(source.output);
  source.clip = second, source.volume = 0.5f;
  source.Play();
  const Voice& voice = Sound::Voices().front();
  const float whole = Sound::Loudness(voice);
  EXPECT_GT(whole, 0);
  EXPECT_TRUE(mixer->SetLevel("musicVolume", -80));
  EXPECT_TRUE(mixer->SetLevel("soundsVolume", -20));
  // -20 decibels are a tenth of the amplitude, as 10^(-20/20) = 0.1. The music level doesn't
  // affect this group.
  EXPECT_FLOAT_EQ(Sound::Loudness(voice), whole / 10);
  EXPECT_TRUE(mixer->SetLevel("soundsVolume", -80));
  // -80 counts as silence, although the formula would give 0.0001.
  EXPECT_EQ(Sound::Loudness(voice), 0);
  EXPECT_FALSE(mixer->SetLevel("noSuchLevel", 0));
}

TEST_F(SoundTest, AClipsLengthIsReadFromItsFile) {
  const std::string whole = Wav(2000, 3000);
  const auto clip = AudioClip::FromWav(whole);
  ASSERT_TRUE(clip);
  EXPECT_FLOAT_EQ(clip->Length(), 1.5f);
  EXPECT_EQ(clip->Memory(), 3000u);
  // 2000 of the 3000 bytes are left, which last 1 second. The bytes that are there decide, not the
  // size in the header.
  EXPECT_FLOAT_EQ(AudioClip::FromWav(whole.substr(0, whole.size() - 1000))->Length(), 1);
  // Ends within the word "data", which begins at byte 48.
  EXPECT_FALSE(AudioClip::FromWav(whole.substr(0, 50)));
  EXPECT_FALSE(AudioClip::FromWav(Wav(0, 100)));
  EXPECT_FALSE(AudioClip::FromWav("no sound at all"));
}

TEST_F(SoundTest, LoadedClipsCanBeListed) {
  Resources::Add("Test/Second", second);
  Resources::Load<Mixer>("Sounds/Mixers/MasterMixer");
  const auto held = Resources::Held<AudioClip>();
  ASSERT_EQ(held.size(), 1u);
  EXPECT_EQ(held.front()->Name() + ToText(held.front()->Memory()), "Second88200");
  EXPECT_EQ(Resources::Held<Mixer>().size(), 1u);
}
