#include "engine/window/sound/sound_device.h"

#include <AL/alc.h>
#include <AL/alext.h>
#include <dlfcn.h>
#include <unistd.h>

#include <future>
#include <thread>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/storage/files.h"
#include "engine/window/sound/sound_player.h"

namespace {

constexpr double kReopensAfter = 1;  // seconds; gives a sound service time to restart
constexpr std::chrono::seconds kLongestClose{1};

extern "C" void DropMessage(const char*, int, const char*, int, const char*, ...) {}

// Without a device, the system's sound libraries would print a dozen lines at every attempt to open one.
void SilenceLibraries() {
  setenv("ALSOFT_LOGLEVEL", "0", false);
  setenv("PIPEWIRE_DEBUG", "0", false);
  void* alsa = dlopen("libasound.so.2", RTLD_LAZY);
  void* setHandler = alsa ? dlsym(alsa, "snd_lib_error_set_handler") : nullptr;
  if (setHandler) reinterpret_cast<int (*)(decltype(&DropMessage))>(setHandler)(DropMessage);
}

std::atomic<int> busyThreads = 0;

// The destructors of the sound libraries can crash the program while a thread opens or closes a device, so
// this skips them. It runs after the game's own destructors, which tell the other players that this one has
// left.
[[maybe_unused]] const int atExit = on_exit(
    [](int code, void*) {
      if (busyThreads == 0) return;
      std::fflush(nullptr);
      _exit(code);
    },
    nullptr);

// If the sound service doesn't answer, opening or closing a device takes half a minute. Neither a frame nor
// the end of the game waits that long.
template <class Work>
auto InBackground(Work work) {
  std::packaged_task task(std::move(work));
  auto done = task.get_future();
  ++busyThreads;
  std::thread([task = std::move(task)]() mutable {
    std::exchange(task, {})();  // also closes a device that nobody has taken
    --busyThreads;
  }).detach();
  return done;
}

struct CloseDevice {
  void operator()(ALCcontext* context) const {
    const auto close = [context] {
      ALCdevice* device = alcGetContextsDevice(context);
      alcDestroyContext(context);
      alcCloseDevice(device);
    };
    InBackground(close).wait_for(kLongestClose);
  }
};
using Context = std::unique_ptr<ALCcontext, CloseDevice>;

// Opens the device that the system prefers now. Returns null if there is none.
Context OpenDevice() {
  ALCdevice* device = alcOpenDevice(nullptr);
  ALCcontext* context = device ? alcCreateContext(device, nullptr) : nullptr;
  if (device && !context) alcCloseDevice(device);
  return Context(context);
}

class SoundDevice {
 public:
  explicit SoundDevice(Context context) : context_(std::move(context)) {
    alcMakeContextCurrent(context_.get());
    player_.emplace();
  }
  ~SoundDevice() {
    player_.reset();
    alcMakeContextCurrent(nullptr);
  }

  bool IsConnected() const {  // false if it has been unplugged
    ALCint isConnected = ALC_TRUE;
    alcGetIntegerv(alcGetContextsDevice(context_.get()), ALC_CONNECTED, 1, &isConnected);
    return isConnected == ALC_TRUE;
  }
  void Play() { player_->Play(); }

 private:
  const Context context_;
  std::optional<SoundPlayer> player_;  // needs the context to be current
};

std::unique_ptr<SoundDevice> device;  // null if there is none
std::future<Context> opened;          // valid while another thread opens one
double reopensAt = 0;                 // by the clock

void TakeOpenedDevice() {
  reopensAt = Clock::Shared().RealSeconds() + kReopensAfter;
  if (Context context = opened.get()) {
    device = std::make_unique<SoundDevice>(std::move(context));
  } else if (static bool logged = false; !std::exchange(logged, true)) {
    Log::Write("There is no sound device, so the game continues in silence.");
  }
}

}

void StartSoundDevice() {
  SilenceLibraries();
  setenv("ALSOFT_CONF", (Files::ContentFolder() / "Sounds/device.conf").c_str(), false);
  opened = InBackground(OpenDevice);
}
void EndSoundDevice() {
  device.reset();
  opened = {};
}
void PlaySounds() {
  const double now = Clock::Shared().RealSeconds();
  if (device && !device->IsConnected()) {
    device.reset();
    reopensAt = now + kReopensAfter;
  }
  if (device) {
    device->Play();
  } else if (opened.valid()) {
    if (opened.wait_for(std::chrono::seconds(0)) == std::future_status::ready) TakeOpenedDevice();
  } else if (now >= reopensAt) {
    opened = InBackground(OpenDevice);
  }
}
