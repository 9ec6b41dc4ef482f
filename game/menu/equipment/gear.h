// The differences between weapons and armour. The templates of the equipment pages use them, so that each
// page is written only once.
#pragma once

#include "game/account/catalogue/find_item.h"
#include "game/account/character/worn_gear.h"

struct WeaponGear {
  using Item = GunInitSettings;
  using State = WeaponState;
  // kRecord is the item's name in log messages.
  static constexpr const char *kUserData = "Weapons", *kRecord = "sett";

  static int Id(const Item& gun) { return gun.GunID; }
  static const std::string& CatalogueId(const Item& gun) { return gun.ItemID; }
  static const std::string& Name(const Item& gun) { return gun.GunName; }
  static int Kits(const PlayerSettingsData::PlayerProgress& progress) { return progress.WeaponKits; }
  static int KitsFor(const GunUpgradeSettings& next) { return next.WeaponKits; }
  static int SkillFor(const GunUpgradeSettings& next) { return next.MasteryScore; }
  static int Skill(const State& state) { return state.MasteryScore; }
  // Returns null if the player has never had the gun.
  static std::shared_ptr<State> StateFor(PlayerSettingsData& profile, const Item& gun) {
    return profile.WeaponOf(gun.GunID);
  }
  static std::string Text(const PlayerSettingsData& profile) { return JsonText(profile.Weapons); }

  // In a tournament, these use the tournament's values. Otherwise, they include the item's upgrades.
  static int Rating(const Item& gun, const State& state);  // damage per second
  // Returns damage, range, rounds and reload time.
  static std::vector<float> Values(const Item& gun, const State& state);
};

struct ArmorGear {
  using Item = BodyPartItem;
  using State = ItemState;
  static constexpr const char *kUserData = "Items", *kRecord = "bodyPartItem";

  static const std::string& Id(const Item& piece) { return piece.Uid; }
  static const std::string& CatalogueId(const Item& piece) { return piece.Uid; }
  static const std::string& Name(const Item& piece) { return piece.Name; }
  static int Kits(const PlayerSettingsData::PlayerProgress& progress) { return progress.ArmorKits; }
  static int KitsFor(const BodyPartItem::BodyPartItemUpgrade& next) { return next.ArmorKits; }
  static int SkillFor(const BodyPartItem::BodyPartItemUpgrade&) { return 0; }
  static int Skill(const State&) { return 0; }
  static std::shared_ptr<State> StateFor(PlayerSettingsData& profile, const Item& piece) {
    return WornGear::StateOf(profile, piece.Uid);
  }
  static std::string Text(const PlayerSettingsData& profile) { return JsonText(profile.Items); }

  static int Rating(const Item& piece, const State& state);                 // defence
  static std::vector<float> Values(const Item& piece, const State& state);  // contains only the rating
};

template <class Item>
using GearOf = std::conditional_t<std::is_same_v<Item, GunInitSettings>, WeaponGear, ArmorGear>;

// Requirements and values of the next level; null if the item has reached the last one.
template <class Item>
auto NextUpgrade(const Item& item, const BaseItemState& state) {
  const bool isThere = state.UpgradeLevel >= 0 && state.UpgradeLevel < std::ssize(item.Upgrade);
  return isThere ? &item.Upgrade[state.UpgradeLevel] : nullptr;
}
