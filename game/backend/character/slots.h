// How often each consumable may still be used in this match.
#pragma once

#include "game/backend/character/player_settings_storage.h"

class Slots : public Component {
 public:
  Ref<PlayerSettingsStorage> playerSettingsStorage;

  bool CanUseSlot(const std::string& name) const;  // "MedKit" or "Grenade"
  bool UseSlot(const std::string& name);           // takes one unit from the player's stock
  bool UseSlot(const std::string& name, int& left);

 protected:
  void WhenEnabled() override;
  void WhenDisabled() override;

 private:
  void OnDataLoaded(const std::shared_ptr<PlayerSettingsData>& settings);
  OrderedMap<std::string, int> slots;  // empty until the profile has come
};
