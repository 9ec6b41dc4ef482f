// The effect of upgrades on a weapon or a piece of armour.
#pragma once

#include "services/backend/records/player_settings_data.h"

// The increase over the item's base values. An item on trial counts as fully upgraded.
template <class Item>
auto UpgradeOf(const Item& item, const BaseItemState& state) {
  const auto& levels = item.Upgrade;  // level 1 first
  const auto level =
      state.TrialTimestamp != 0 ? levels.size() : static_cast<std::size_t>(std::max(0, state.UpgradeLevel));
  using Upgrade = typename std::decay_t<decltype(levels)>::value_type;
  return level >= 1 && level <= levels.size() ? levels[level - 1] : Upgrade();
}
