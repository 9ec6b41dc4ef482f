/*
 * Switches a tile between its active and inactive look and starts the countdown. The countdown
 * gets UpdateView as its callback, so the end time is looked up again instead of being remembered.
 */
#include "game/menu/loadout/boost_tile.h"

#include "game/account/own.h"
#include "game/menu/parts/countdown.h"
#include "game/menu/paying/running_boost.h"

// Bought boosts are in the inventory, others in the profile.
DateTime EquipmentLoadoutBoostTile::End() const {
  const auto profile = Own::Profile();
  const auto state =
      profile ? profile->Items.Get(type == BoostTypes::Dmg ? "BoostDamage" : "BoostExperience") : nullptr;
  // Without a profile or a record this is second 0, the start of 1970, which counts as over.
  const DateTime given = DateTime::FromUnixSeconds(state ? state->Timestamp : 0);
  const InventoryItem* bought = RunningBoost(type);
  return bought ? std::max(*bought->Expiration, given) : given;
}

void EquipmentLoadoutBoostTile::UpdateView() {
  const DateTime end = End();
  const bool isRunning = TimeLeft(end) > TimeSpan();
  activeState->SetActive(isRunning);
  inactiveState->SetActive(!isRunning);
  if (isRunning) StartRoutine(CountDown(countdown, end, IfAlive(this, [this] { UpdateView(); })));
}
