/*
 * Keeps the match's allowance of consumables in step with the saved profile. OnDataLoaded copies
 * the profile's slots and caps them at the stock, then UseSlot lowers both the allowance and the
 * stock. Both announce the new count through UpdateSlotEvent. The end of the round disables the
 * component, which CanUseSlot treats as a refusal.
 */
#include "game/match/player/slots.h"

#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "game/framework/rooms/player_properties.h"
#include "game/match/event_handler.h"

namespace {

constexpr const char* kMedKit = "MedKit";
constexpr const char* kGrenade = "Grenade";

// Where the profile counts medikits and grenades in addition to the items of these names.
template <class Settings>
auto* InProgress(Settings& settings, const std::string& name) {
  // Gives a pointer so that the caller can lower the counter in place. It is null for other names,
  // which have no second counter.
  return name == kMedKit    ? &settings.Progress.MedKits
         : name == kGrenade ? &settings.Progress.Grenades
                            : nullptr;
}

// Saves each use immediately.
void TakeFromStock(PlayerSettingsData& settings, const std::string& name) {
  const auto* item = settings.Items.Find(name);
  // Items go first, then the counter: with one item and two in Progress, the first use takes the
  // item and the next two the counter. Only the part that changed is saved.
  if (item && *item && (*item)->Amount > 0) {
    --(*item)->Amount;
    PlayFabManager::Instance()->SetUserData("Items", JsonText(settings.Items), true);
  } else if (int* held = InProgress(settings, name); held && *held >= 1) {
    --*held;
    PlayFabManager::Instance()->SetUserData("Progress", JsonText(settings.Progress), true);
  }
}

}

int Slots::StockOf(const PlayerSettingsData& settings, const std::string& name) {
  const auto item = settings.Items.Get(name);
  const int* held = InProgress(settings, name);
  return (item ? item->Amount : 0) + (held ? *held : 0);
}

void Slots::WhenEnabled() {
  PlayerSettingsFollower::WhenEnabled();
  kv_EventHandler::OnRoundEnd.Hear(this, &Slots::OnRoundEnd);
}

void Slots::OnDataLoaded(const std::shared_ptr<PlayerSettingsData>& settings) {
  slots = settings->Slots;
  for (auto& [name, count] : slots) {
    // Against monsters the slot's limit is lifted, so the stock alone decides: a slot of 3 with 10
    // owned gives 10, but 3 in other matches. With 2 owned, both give 2.
    if (InProgress(*settings, name) && IsMonsterMatch()) count = std::numeric_limits<int>::max();
    count = std::min(count, StockOf(*settings, name));
    kv_EventHandler::UpdateSlotEvent(name, count);
  }
}

bool Slots::CanUseSlot(const std::string& name) const {
  return Enabled() && slots.Get(name) > 0;
}

bool Slots::UseSlot(const std::string& name) {
  int left = 0;
  return UseSlot(name, left);
}

bool Slots::UseSlot(const std::string& name, int& left) {
  if (!CanUseSlot(name)) return false;
  // The check above keeps the count from falling below 0. A refused use leaves the caller's value
  // untouched.
  left = --slots[name];
  if (const auto settings = Own::Profile()) TakeFromStock(*settings, name);
  kv_EventHandler::UpdateSlotEvent(name, left);
  return true;
}
