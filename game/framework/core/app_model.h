// The player's settings.
#pragma once

#include "game/framework/core/audio_settings.h"
#include "game/framework/core/input_settings.h"

// Owns both settings and observes them, so changes made through the references it hands out get
// stored. They keep its plain address, so it must not be moved or copied.
class AppModel : public DomainObject, public IObserver {
 public:
  enum class Version { V0_0_0 };

  AppModel();
  AppModel::Version GetVersion() const { return _version; }
  ::InputSettings& InputSettings() { return _inputSetting; }
  ::AudioSettings& AudioSettings() { return _audioSettings; }

  // The model is one of these observers, so this also saves both settings.
  void Apply();                                           // notifies the observers of both settings
  void OnObjectChanged(Observable& observable) override;  // saves changed settings

 private:
  Version _version = Version::V0_0_0;
  ::InputSettings _inputSetting;
  ::AudioSettings _audioSettings;
};
