// Passes the loaded profile to the components of its scene. Those that need it derive from
// PlayerSettingsFollower.
#pragma once

#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "services/backend/records/player_settings_data.h"

class PlayerSettingsStorage : public Component {
 public:
  bool loginNeeded = true;  // signs the player in if necessary, but not during the tutorial
  Event<std::shared_ptr<PlayerSettingsData>> OnDataLoaded;

  std::shared_ptr<PlayerSettingsData> Settings() const;  // the current profile, or null
  void NotifyListeners();

 protected:
  void WhenEnabled() override;
  void WhenDisabled() override;

 private:
  Routine Poll();
  RoutineHandle polling;
};

// Receives the profile after each load, while enabled.
class PlayerSettingsFollower : public Component {
 public:
  Ref<PlayerSettingsStorage> playerSettingsStorage;  // set when the scene is built

 protected:
  void WhenEnabled() override;
  virtual void OnDataLoaded(const std::shared_ptr<PlayerSettingsData>& settings) = 0;
};
