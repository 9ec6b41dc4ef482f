// Weapons and armour are twins: their screens are written once, over what differs between them.
#pragma once

#include "game/backend/catalogue/find_item.h"

struct WeaponGear {
  using Item = GunInitSettings;
  using State = WeaponState;
  static constexpr const char* kUserData = "Weapons";

  static int Id(const Item& gun) { return gun.GunID; }
  static const std::string& CatalogueId(const Item& gun) { return gun.ItemID; }
  static const std::string& Name(const Item& gun) { return gun.GunName; }
  static int Kits(const PlayerSettingsData::PlayerProgress& progress) { return progress.WeaponKits; }
  static int KitsFor(const GunUpgradeSettings& next) { return next.WeaponKits; }
  static bool HasSkillFor(const GunUpgradeSettings& next, const State& state) {
    return state.MasteryScore >= next.MasteryScore;
  }
  static std::shared_ptr<State> StateOf(const PlayerSettingsData& profile, int id) {
    return profile.WeaponOf(id);
  }
  static std::string Text(const PlayerSettingsData& profile) { return JsonText(profile.Weapons); }
};

struct ArmorGear {
  using Item = BodyPartItem;
  using State = ItemState;
  static constexpr const char* kUserData = "Items";

  static const std::string& Id(const Item& piece) { return piece.Uid; }
  static const std::string& CatalogueId(const Item& piece) { return piece.Uid; }
  static const std::string& Name(const Item& piece) { return piece.Name; }
  static int Kits(const PlayerSettingsData::PlayerProgress& progress) { return progress.ArmorKits; }
  static int KitsFor(const BodyPartItem::BodyPartItemUpgrade& next) { return next.ArmorKits; }
  static bool HasSkillFor(const BodyPartItem::BodyPartItemUpgrade&, const State&) { return true; }
  static std::shared_ptr<State> StateOf(const PlayerSettingsData& profile, const std::string& id) {
    return profile.Items.Get(id);
  }
  static std::string Text(const PlayerSettingsData& profile) { return JsonText(profile.Items); }
};

template <class Item>
using GearOf = std::conditional_t<std::is_same_v<Item, GunInitSettings>, WeaponGear, ArmorGear>;

// What the next level needs and brings; none at the last one.
template <class Item>
auto NextUpgrade(const Item& item, const BaseItemState& state) {
  const bool isThere = state.UpgradeLevel >= 0 && state.UpgradeLevel < std::ssize(item.Upgrade);
  return isThere ? &item.Upgrade[state.UpgradeLevel] : nullptr;
}
