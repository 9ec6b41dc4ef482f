#include "game/framework/core/audio_settings.h"

#include "engine/base/math.h"
#include "engine/sound/sound.h"
#include "engine/storage/settings.h"

namespace {

// The stored keys are the mixer's exposed levels as well.
constexpr const char* kMusic = "musicVolume";
constexpr const char* kSounds = "soundsVolume";

}

void AudioSettings::SetMusicVolume(float value) {
  _musicVolume = value;
  CommitAndNotify();
}

void AudioSettings::SetSoundsVolume(float value) {
  _soundsVolume = value;
  CommitAndNotify();
}

void AudioSettings::Save() {
  SetVolume(kMusic, _musicVolume);
  SetVolume(kSounds, _soundsVolume);
}

void AudioSettings::Load() {
  GetVolume(kMusic, _musicVolume);
  GetVolume(kSounds, _soundsVolume);
}

const std::shared_ptr<Mixer>& AudioSettings::MasterMixer() {
  if (!masterMixer) {
    masterMixer = Resources::Load<Mixer>("Sounds/Mixers/MasterMixer");
    Sound::SetVolume(1);
  }
  return masterMixer;
}

void AudioSettings::SetVolume(const char* key, float value) {
  Settings::SetFloat(key, value);
  Hear(key, value);
}

// A missing key leaves the mixer alone: the first save sets it.
bool AudioSettings::GetVolume(const char* key, float& value) {
  const bool isStored = Settings::Has(key);
  value = Settings::GetFloat(key, 1);
  if (isStored) Hear(key, value);
  return isStored;
}

void AudioSettings::Hear(const char* key, float volume) {
  if (const auto& mixer = MasterMixer()) mixer->SetLevel(key, Mixer::kSilence * (1 - Clamp01(volume)));
}
