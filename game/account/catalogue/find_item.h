// Finds a record of the catalogue. Its type determines the list.
//
//   const auto gun = FindItem<GunInitSettings>(gunId);   // null: unknown, or the catalogue hasn't loaded
#pragma once

#include "game/account/own.h"

template <class Record>
inline constexpr const char* kListOf = nullptr;
template <>
inline constexpr const char* kListOf<GunInitSettings> = "Weapon";
template <>
inline constexpr const char* kListOf<SkinDataItem> = "Skin";
template <>
inline constexpr const char* kListOf<BodyPartItem> = "BodyPartItem";
template <>
inline constexpr const char* kListOf<CustomizationCharacter> = "Character";
template <>
inline constexpr const char* kListOf<KillsignInitSettings> = "Killsign";
template <>
inline constexpr const char* kListOf<CrateInitSettings> = "Crates";
template <>
inline constexpr const char* kListOf<PackInitSettings> = "Packs";
template <>
inline constexpr const char* kListOf<BoostInitSettings> = "Boosts";
template <>
inline constexpr const char* kListOf<ContainerInitSettings> = "Containers";
template <>
inline constexpr const char* kListOf<ConsumableInitSettings> = "Consumables";

// All records of a type. Empty until the catalogue has loaded.
template <class Record>
std::span<const std::shared_ptr<Record>> AllItems() {
  static_assert(kListOf<Record>, "Name the catalogue's list of these records above.");
  const auto* list = Own::Store().ItemInitSettings<Record>(kListOf<Record>);
  return list ? std::span(*list) : std::span<const std::shared_ptr<Record>>();
}

// Weapons can also be found by their number.
template <class Record, class Id>
std::shared_ptr<Record> FindItem(const Id& id) {
  for (const auto& item : AllItems<Record>()) {
    if constexpr (std::is_integral_v<Id>) {
      if (item->GunID == id) return item;
    } else if constexpr (requires { item->Uid; }) {
      if (item->Uid == id) return item;
    } else if constexpr (requires { item->ItemID; }) {
      if (item->ItemID == id) return item;
    } else if (item->ItemId == id) {
      return item;
    }
  }
  return nullptr;
}
