// Hands the loaded profile to the objects of its scene, and the base of those that follow it.
#pragma once

#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "services/backend/records/player_settings_data.h"

class PlayerSettingsStorage : public Component {
 public:
  bool loginNeeded = true;  // starts the sign-in when nobody has
  Event<std::shared_ptr<PlayerSettingsData>> OnDataLoaded;

  std::shared_ptr<PlayerSettingsData> Settings() const;  // the live profile, or none
  void NotifyListeners();

 protected:
  void WhenEnabled() override;
  void WhenDisabled() override;

 private:
  Routine Poll();
  RoutineHandle polling;
  bool isTutor = false;
};

// Hears of every load while it is enabled.
class PlayerSettingsFollower : public Component {
 public:
  Ref<PlayerSettingsStorage> playerSettingsStorage;  // set when the scene is built

 protected:
  void WhenEnabled() override;
  virtual void OnDataLoaded(const std::shared_ptr<PlayerSettingsData>& settings) = 0;
};
