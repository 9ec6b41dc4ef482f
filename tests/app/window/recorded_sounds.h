// Records what the loudspeakers play: the sound device writes it to a file instead.
#pragma once

#include <AL/alc.h>

#include <thread>

#include "engine/scene/find.h"
#include "engine/sound/sound.h"
#include "engine/storage/files.h"
#include "engine/window/sound/sound_device.h"
#include "tests/support/test_folder.h"
#include "tests/support/world_test.h"

class RecordedSounds : public WorldTest {
 protected:
  RecordedSounds() {
    const std::string settings =
        "[general]\ndrivers=wave\nchannels=stereo\nsample-type=int16\ndither=false\n[wave]\nfile=";
    Files::Write(folder_ / "settings", settings + (device_ / "heard.wav").string() + "\n");
    std::filesystem::create_directory(device_);
    setenv("ALSOFT_CONF", (folder_ / "settings").c_str(), true);
    unsetenv("ALSOFT_DRIVERS");
    StartSoundDevice();
    WaitForDevice();
  }

  // A clip with a constant value, so that every jump is visible.
  std::shared_ptr<AudioClip> Level(std::int16_t value) const {
    const std::vector<std::int16_t> samples(2000, value);
    const auto number = [](std::uint32_t four) {
      return std::string(reinterpret_cast<const char*>(&four), sizeof four);
    };
    const auto bytes = static_cast<std::uint32_t>(samples.size() * sizeof value);
    const std::string format = number(1 | 1 << 16) + number(22050) + number(44100) + number(2 | 16 << 16);
    const std::string wav = "RIFF" + number(36 + bytes) + "WAVEfmt " + number(16) + format + "data" +
                            number(bytes) + std::string(reinterpret_cast<const char*>(samples.data()), bytes);
    Files::Write(folder_ / "level.wav", wav);
    auto clip = AudioClip::FromWav(wav);
    clip->SetPath((folder_ / "level").string());
    return clip;
  }

  // Another thread opens it. That takes long on a busy computer.
  static void WaitForDevice() {
    constexpr int kPatience = 1000;  // frames
    for (int frames = 0; frames < kPatience && !alcGetCurrentContext(); ++frames) Hear(0.02f);
  }

  // The device plays in real time, no matter what the test's clock says.
  static void Hear(float seconds) {
    for (float heard = 0; heard < seconds; heard += 0.02f) {
      PlayFrame();
      PlaySounds();
      std::this_thread::sleep_for(std::chrono::milliseconds(20));
    }
  }

  std::vector<int> Heard() const {
    EndSoundDevice();
    const std::string bytes = Files::Read(device_ / "heard.wav").value_or("");
    const auto wav = ReadWav(bytes);
    if (!wav) return {};
    std::vector<std::int16_t> samples(wav->samples.size() / sizeof(std::int16_t));
    std::memcpy(samples.data(), wav->samples.data(), samples.size() * sizeof(std::int16_t));
    return {samples.begin(), samples.end()};
  }

  const TestFolder folder_;
  const std::filesystem::path device_ = folder_ / "device";  // without this folder, there is no device
};
