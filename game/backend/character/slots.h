// How often each consumable may still be used in this match: after its end not at all, whatever he had in his
// hands.
#pragma once

#include "game/backend/character/player_settings_storage.h"

bool IsMonsterMatch();  // whether the room's match is one against monsters

class Slots : public PlayerSettingsFollower {
 public:
  bool CanUseSlot(const std::string& name) const;  // "MedKit" or "Grenade"
  bool UseSlot(const std::string& name);           // takes one unit from the player's stock
  bool UseSlot(const std::string& name, int& left);
  static int StockOf(const PlayerSettingsData& settings, const std::string& name);  // all that he has of it

 private:
  void WhenEnabled() override;
  void OnRoundEnd() { SetEnabled(false); }
  void OnDataLoaded(const std::shared_ptr<PlayerSettingsData>& settings) override;
  OrderedMap<std::string, int> slots;  // empty until the profile has come
};
