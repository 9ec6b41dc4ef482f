// How many of each consumable the player may still use in this match. None after its end, even if the player
// was just about to use one.
#pragma once

#include "game/account/character/player_settings_storage.h"

class Slots : public PlayerSettingsFollower {
 public:
  bool CanUseSlot(const std::string& name) const;  // "MedKit" or "Grenade"
  bool UseSlot(const std::string& name);           // takes one unit from the player's stock
  bool UseSlot(const std::string& name, int& left);
  static int StockOf(const PlayerSettingsData& settings, const std::string& name);  // the total number owned

 private:
  void WhenEnabled() override;
  void OnRoundEnd() { SetEnabled(false); }
  void OnDataLoaded(const std::shared_ptr<PlayerSettingsData>& settings) override;
  OrderedMap<std::string, int> slots;  // empty until the profile has loaded
};
