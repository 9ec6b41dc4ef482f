// Sound devices that are unplugged, and a sound service that hangs.
#include <AL/alc.h>
#include <AL/alext.h>
#include <dlfcn.h>

#include "tests/app/window/recorded_sounds.h"

// Tests how sound output copes with a device that disappears and with a sound service that never
// answers. Functions defined here take the place of OpenAL's, look up the next definition with
// dlsym and forward to it, so the real library still does the work. The tests steer and observe
// them through static variables, some of them atomic because the device is opened on another
// thread.
static ALCdevice* unplugged = nullptr;

// Replaces OpenAL's function to simulate a headset that has been unplugged.
void alcGetIntegerv(ALCdevice* device, ALCenum what, ALCsizei size, ALCint* values) {
  static const auto ask = reinterpret_cast<decltype(&alcGetIntegerv)>(dlsym(RTLD_NEXT, "alcGetIntegerv"));
  ask(device, what, size, values);
  if (what == ALC_CONNECTED && device == unplugged) *values = ALC_FALSE;
}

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
  // Blocks for as long as the value is true. Nothing resets it, so once it is set, destroying a
  // context never returns.
  hangs.wait(true);
  destroy(context);
}

namespace {

using SoundDeviceTest = RecordedSounds;

TEST_F(SoundDeviceTest, SoundsContinueWhenTheOnlyDeviceIsUnpluggedAndPluggedInAgain) {
  auto& source = Create("Source").Add<AudioSource>();
  source.spatial = false, source.loop = true;
  source.clip = Level(8000);
  source.Play();
  Hear(0.1f);
  clock.Advance(60);
  unplugged = alcGetContextsDevice(alcGetCurrentContext());
  // This also deletes the recording made so far, so the loud values counted below come from after
  // the reconnection.
  std::filesystem::remove_all(device_);
  const int before = attempts;
  Hear(0.5f);
  EXPECT_EQ(attempts, before) << "a sound service needs a moment to restart";
  Hear(2);
  ASSERT_FALSE(alcGetCurrentContext());
  unplugged = nullptr;
  std::filesystem::create_directory(device_);
  WaitForDevice();
  Hear(0.5f);
  const std::vector<int> heard = Heard();
  EXPECT_GT(std::ranges::count_if(heard, [](int value) { return value > 1000; }), 2 * 44100 / 4);
  EXPECT_FALSE(blocksFrames);
}

TEST_F(SoundDeviceTest, IfTheSoundServiceHangsTheGameStillEndsProperly) {
  const auto end = [] {
    struct Goodbye {
      ~Goodbye() { std::fputs("Goodbye", stderr); }
    };
    // EXPECT_EXIT runs this in a child process. The destructor of a static object only runs in a
    // regular exit, so its message proves that one took place.
    static const Goodbye goodbye;
    hangs = true;
    EndSoundDevice();
    std::exit(3);
  };
  ASSERT_TRUE(alcGetCurrentContext());
  EXPECT_EXIT(end(), testing::ExitedWithCode(3), "Goodbye");
}

}
