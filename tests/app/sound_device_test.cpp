// What the loudspeakers play. The sound device writes it to a file instead.
#include "engine/window/sound_device.h"

#include <AL/alc.h>
#include <AL/alext.h>
#include <dlfcn.h>

#include <thread>

#include "engine/scene/find.h"
#include "engine/sound/sound.h"
#include "tests/support/test_folder.h"
#include "tests/support/world_test.h"

// Plays sounds through the real device code while OpenAL writes them to a wave file, then examines
// the samples in that file. Three OpenAL functions are defined here under the library's own names,
// so calls reach these first; each finds the real one with dlsym and adds a pretended unplugging,
// a record of who opens devices, or a hang. The fixture writes the settings and starts the device,
// a test lets real time pass with Hear, and Heard ends the device before it reads the file.
static ALCdevice* unplugged = nullptr;

// Replaces OpenAL's function to simulate a headset that has been unplugged.
void alcGetIntegerv(ALCdevice* device, ALCenum what, ALCsizei size, ALCint* values) {
  static const auto ask = reinterpret_cast<decltype(&alcGetIntegerv)>(dlsym(RTLD_NEXT, "alcGetIntegerv"));
  ask(device, what, size, values);
  if (what == ALC_CONNECTED && device == unplugged) *values = ALC_FALSE;
}

// Set during static initialisation, thus on the thread that later runs the tests and plays their
// frames. Opening a device from this thread raises blocksFrames, which nothing lowers again.
static const std::thread::id mainThread = std::this_thread::get_id();
static std::atomic<bool> blocksFrames = false;
static std::atomic<int> attempts = 0;

// This takes half a minute if the sound service hangs.
ALCdevice* alcOpenDevice(const ALCchar* name) {
  static const auto open = reinterpret_cast<decltype(&alcOpenDevice)>(dlsym(RTLD_NEXT, "alcOpenDevice"));
  if (std::this_thread::get_id() == mainThread) blocksFrames = true;
  ++attempts;
  return open(name);
}

static std::atomic<bool> hangs = false;

void alcDestroyContext(ALCcontext* context) {
  static const auto destroy =
      reinterpret_cast<decltype(&alcDestroyContext)>(dlsym(RTLD_NEXT, "alcDestroyContext"));
  // Waits as long as the flag is true. Nothing here lowers it or notifies, so a thread that
  // arrives while it is raised stays until its process ends. Only the exit test raises it, in the
  // child process.
  hangs.wait(true);
  destroy(context);
}

namespace {

class SoundDeviceTest : public WorldTest {
 protected:
  // The environment must be ready before StartSoundDevice, because OpenAL Soft takes its settings
  // from there. ALSOFT_DRIVERS is removed since it would take precedence over the wave driver in
  // the file. Without dithering, a constant clip isn't covered with noise.
  SoundDeviceTest() {
    const std::string settings =
        "[general]\ndrivers=wave\nchannels=stereo\nsample-type=int16\ndither=false\n[wave]\nfile=";
    Files::Write(folder_ / "settings", settings + (device_ / "heard.wav").string() + "\n");
    std::filesystem::create_directory(device_);
    setenv("ALSOFT_CONF", (folder_ / "settings").c_str(), true);
    unsetenv("ALSOFT_DRIVERS");
    StartSoundDevice();
  }

  // A clip with a constant value, so that every jump is visible.
  std::shared_ptr<AudioClip> Level(std::int16_t value) const {
    const std::vector<std::int16_t> samples(2000, value);
    const auto number = [](std::uint32_t four) {
      return std::string(reinterpret_cast<const char*>(&four), sizeof four);
    };
    const auto bytes = static_cast<std::uint32_t>(samples.size() * sizeof value);
    // Each number holds four bytes, so two 16-bit fields share one: PCM with one channel, and 2
    // bytes a frame with 16 bits a sample. In between are 22050 frames and 44100 bytes a second.
    // The 2000 samples make 4000 bytes, or 0.09 seconds, so longer tests have to loop the clip.
    const std::string format = number(1 | 1 << 16) + number(22050) + number(44100) + number(2 | 16 << 16);
    const std::string wav = "RIFF" + number(36 + bytes) + "WAVEfmt " + number(16) + format + "data" +
                            number(bytes) + std::string(reinterpret_cast<const char*>(samples.data()), bytes);
    Files::Write(folder_ / "level.wav", wav);
    auto clip = AudioClip::FromWav(wav);
    clip->SetPath((folder_ / "level").string());
    return clip;
  }

  // The device plays in real time, no matter what the test's clock says.
  static void Hear(float seconds) {
    // For 0.3 seconds that is about 15 rounds, each sleeping at least 20 milliseconds.
    for (float heard = 0; heard < seconds; heard += 0.02f) {
      PlayFrame();
      PlaySounds();
      std::this_thread::sleep_for(std::chrono::milliseconds(20));
    }
  }

  // Ends the device first so that the file is complete, which makes this the last step of a test.
  // The values alternate between left and right. A file that is missing or unreadable gives an
  // empty list.
  std::vector<int> Heard() const {
    EndSoundDevice();
    const std::string bytes = Files::Read(device_ / "heard.wav").value_or("");
    const auto wav = ReadWav(bytes);
    if (!wav) return {};
    std::vector<std::int16_t> samples(wav->samples.size() / sizeof(std::int16_t));
    std::memcpy(samples.data(), wav->samples.data(), samples.size() * sizeof(std::int16_t));
    return {samples.begin(), samples.end()};
  }

 private:
  const TestFolder folder_;

 protected:
  // Built from folder_, so it has to be declared after it.
  const std::filesystem::path device_ = folder_ / "device";  // without this folder, there is no device
};

TEST_F(SoundDeviceTest, ALoopBeginsAndEndsWithoutAClick) {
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
  // At a loudest value of 8000, neighbours may differ by less than 160, so the sound needs more
  // than fifty steps to fade in or out.
  EXPECT_LT(highestStep, loudest / 50);
  EXPECT_EQ(heard.back(), 0);
}

TEST_F(SoundDeviceTest, SoundsContinueWhenTheOnlyDeviceIsUnpluggedAndPluggedInAgain) {
  auto& source = Create("Source").Add<AudioSource>();
  source.spatial = false, source.loop = true;
  source.clip = Level(8000);
  source.Play();
  Hear(0.1f);
  clock.Advance(60);
  unplugged = alcGetContextsDevice(alcGetCurrentContext());
  // The pretended unplugging covers the open device; removing the folder makes new attempts fail,
  // too, as the wave file can't be created.
  std::filesystem::remove_all(device_);
  const int before = attempts;
  Hear(0.5f);
  EXPECT_EQ(attempts, before) << "a sound service needs a moment to restart";
  Hear(2);
  ASSERT_FALSE(alcGetCurrentContext());
  // Cleared before a device can be opened again, because the new one could get the old one's
  // address and would then seem unplugged as well.
  unplugged = nullptr;
  std::filesystem::create_directory(device_);
  Hear(1.5f);
  const std::vector<int> heard = Heard();
  // The old file went with its folder, so this counts only what was played after the return: 22050
  // loud values, a quarter of a second in stereo at 44100 frames a second.
  EXPECT_GT(std::ranges::count_if(heard, [](int value) { return value > 1000; }), 2 * 44100 / 4);
  EXPECT_FALSE(blocksFrames);
}

TEST_F(SoundDeviceTest, IfTheSoundServiceHangsTheGameStillEndsProperly) {
  const auto end = [] {
    // std::exit destroys static objects, so the text on stderr shows that the game went through
    // its ordinary end although the context is never destroyed.
    struct Goodbye {
      ~Goodbye() { std::fputs("Goodbye", stderr); }
    };
    static const Goodbye goodbye;
    hangs = true;
    EndSoundDevice();
    std::exit(3);
  };
  Hear(0.3f);
  ASSERT_TRUE(alcGetCurrentContext());
  EXPECT_EXIT(end(), testing::ExitedWithCode(3), "Goodbye");
}

TEST_F(SoundDeviceTest, ManySoundsTogetherDontDistort) {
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
  // About 1.4 seconds are heard in all. An eighth before the end is some 0.18 seconds back, well
  // within the last 0.6, when only the first source still plays. Eight sources of 10000 would add
  // up to 80000, far above the 32767 that a sample can hold.
  const int highest = std::ranges::max(heard), alone = heard[heard.size() - heard.size() / 8];
  EXPECT_GT(highest, kLoud * 2);
  EXPECT_LT(highest, kCeiling);
  EXPECT_NEAR(alone, kLoud, kLoud / 50) << "a single source must return to its full volume";
}

TEST_F(SoundDeviceTest, ShotsDontChangeTheMusicsVolume) {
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
  // The index may fall on either channel, so the two neighbours are sorted by value: the softer
  // one counts as left, since the shots come from the right.
  const auto [left, right] = std::minmax(heard[late], heard[late + 1]);
  EXPECT_NEAR(left, kSoft, kSoft / 20);  // some of the shots can be heard on the left, too
  EXPECT_GT(right, kLoud);
}

}
