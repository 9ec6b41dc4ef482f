/*
 * Keeps two volumes in step with the stored settings and the mixer. A setter only changes its
 * field and notifies; the new level is stored and heard once an observer, such as AppModel, calls
 * Save. Load also sets the mixer, but only for volumes that were stored.
 */
#include "game/framework/core/audio_settings.h"

#include "engine/base/math.h"
#include "engine/sound/sound.h"
#include "engine/storage/settings.h"

namespace {

// These are the keys of the stored settings and also the names of the mixer's levels.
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
  SaveVolume(kMusic, _musicVolume);
  SaveVolume(kSounds, _soundsVolume);
}

void AudioSettings::Load() {
  _musicVolume = LoadVolume(kMusic);
  _soundsVolume = LoadVolume(kSounds);
}

const std::shared_ptr<Mixer>& AudioSettings::MasterMixer() {
  // The mixer is loaded on first use. If that fails, the next call tries again.
  if (!masterMixer) {
    masterMixer = Resources::Load<Mixer>("Sounds/Mixers/MasterMixer");
    Sound::SetVolume(1);
  }
  return masterMixer;
}

void AudioSettings::SaveVolume(const char* key, float volume) {
  Settings::SetFloat(key, volume);
  Hear(key, volume);
}

float AudioSettings::LoadVolume(const char* key) {
  if (!Settings::Has(key)) return 1;  // the first save sets the mixer's level
  const float volume = Settings::GetFloat(key, 1);
  Hear(key, volume);
  return volume;
}

void AudioSettings::Hear(const char* key, float volume) {
  // The level is linear in the volume: 1 gives 0, 0.5 gives half of kSilence and 0 gives all of
  // it. Only the mixer's value is clamped, not the stored one.
  if (const auto& mixer = MasterMixer()) mixer->SetLevel(key, Mixer::kSilence * (1 - Clamp01(volume)));
}
