// The armour points of an avatar, from the loadout's armour.
#pragma once

#include "game/backend/character/player_settings_storage.h"
#include "services/backend/records/customization_records.h"

class Armor : public PlayerSettingsFollower {
 public:
  float CurrentValue = 0;

  float MaxValue() const { return maxValue; }
  static float GetDefenseRatio();  // of the current loadout; 0 without data
  // Of one piece, which the player may not have. In tournaments it has a value of its own, and upgrades don't
  // count.
  static float DefenseOf(const BodyPartItem& piece, const ItemState* state);

 private:
  void OnDataLoaded(const std::shared_ptr<PlayerSettingsData>& settings) override;
  float maxValue = 1;
  bool isWorn_ = false;
};
