// The volumes of music and sounds, from 0 to 1. Changes take effect immediately and are saved.
#pragma once

#include "game/framework/core/observable.h"

class Mixer;

class AudioSettings : public DomainObject {
 public:
  float MusicVolume() const { return _musicVolume; }
  float SoundsVolume() const { return _soundsVolume; }
  void SetMusicVolume(float value);
  void SetSoundsVolume(float value);

  void Save();
  void Load();

 private:
  const std::shared_ptr<Mixer>& MasterMixer();
  void SaveVolume(const char* key, float volume);
  float LoadVolume(const char* key);
  void Hear(const char* key, float volume);

  float _musicVolume = 1, _soundsVolume = 1;
  std::shared_ptr<Mixer> masterMixer;
};
