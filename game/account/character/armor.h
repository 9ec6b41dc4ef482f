// An avatar's armour points, which depend on the armour in its loadout.
#pragma once

#include "game/account/character/player_settings_storage.h"
#include "services/backend/records/customization_records.h"

class Armor : public PlayerSettingsFollower {
 public:
  float CurrentValue = 0;

  float MaxValue() const { return maxValue; }
  static float GetDefenseRatio();  // the current loadout's armour points; 0 without data
  // The points of one piece. `state` is null if the player doesn't own it. In tournaments, pieces have a
  // different value, and upgrades don't count.
  static float DefenseOf(const BodyPartItem& piece, const ItemState* state);

 private:
  void OnDataLoaded(const std::shared_ptr<PlayerSettingsData>& settings) override;
  float maxValue = 1;
  bool isWorn_ = false;
};
