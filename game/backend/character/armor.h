// The armour points of an avatar, from the loadout's armour.
#pragma once

#include "game/backend/character/customization_records.h"
#include "game/backend/character/player_settings_storage.h"

class Armor : public Component {
 public:
  Ref<PlayerSettingsStorage> playerSettingsStorage;
  float CurrentValue = 0;

  float MaxValue() const { return maxValue; }
  static float GetDefenseRatio();  // of the current loadout; 0 without data

 protected:
  void WhenEnabled() override;
  void WhenDisabled() override;

 private:
  static float GetValue(const std::string& slot, const CustomizationCharacter::BodyPart& part);
  void OnDataLoaded(const std::shared_ptr<PlayerSettingsData>& settings);
  float maxValue = 1;
};
