/*
 * Draws a crate slot by slot. Each slot picks an option by chance and takes that option's item for
 * its type. For blueprints and skins, the item only says how many to give, and the wallet's lists
 * of what the player lacks decide which ones; other items are passed on unchanged. Nothing is
 * granted here: BuyController::Buy() sends the returned rows to the wallet.
 */
#include "game/menu/paying/crate_roll.h"

#include "engine/base/random.h"
#include "game/account/own.h"
#include "game/account/wallet.h"

using enum CratesSlotTypes;
using Rows = std::vector<CrateOptionItem>;
using SkinsByOwner = OrderedMap<std::string, Wallet::Ids>;

namespace {

bool IsBlueprint(CratesSlotTypes type) {
  return type == Blueprint || type == ArmorBlueprint || type == WeaponBlueprint;
}
bool IsSkin(CratesSlotTypes type) {
  return type == Skin || type == ArmorSkin || type == WeaponSkin;
}

Wallet::Ids LackingBlueprints(CratesSlotTypes type) {
  Wallet& wallet = Own::Wallet();
  return type == ArmorBlueprint    ? wallet.GetActualBodyPartBlueprintIds()
         : type == WeaponBlueprint ? wallet.GetActualWeaponBlueprintIds()
                                   : wallet.GetActualBlueprintIds();
}

// Leaves out items that lack only one skin, because AddSkins always gives the second missing one.
SkinsByOwner LackingSkins(CratesSlotTypes type) {
  Wallet& wallet = Own::Wallet();
  const SkinsByOwner all = type == ArmorSkin    ? wallet.GetActualBodyPartSkinIds()
                           : type == WeaponSkin ? wallet.GetActualWeaponSkinIds()
                                                : wallet.GetActualSkinIds();
  SkinsByOwner lacking;
  for (const auto& [owner, skins] : all) {
    if (skins.size() >= 2) lacking.Set(owner, skins);
  }
  return lacking;
}

// The first option is one percentage point more likely than the catalogue says.
const CrateOption* PickOption(const CrateInitSettings& crate) {
  const int draw = Random::Shared().Below(0, 100);
  int sum = 0;
  for (const CrateOption& option : crate.Options) {
    sum += option.Probability;
    // With probabilities of 70 and 30, draws from 0 to 70 take the first option and higher ones
    // the second.
    if (sum >= draw) return &option;
  }
  // Reached if the probabilities add up to less than the draw, such as 60 in total against a draw
  // of 80. RollCrate() then leaves the slot empty.
  return nullptr;
}

// Counts what earlier slots of this roll have already given. Comparing with Blueprint is enough,
// because AddBlueprints() stores armor and weapon blueprints under that type too.
int DrawnCount(const Rows& rows, const std::string& itemId) {
  int count = 0;
  for (const CrateOptionItem& row : rows) {
    if (row.ItemType == Blueprint && row.ItemID == itemId) count += row.ItemCount;
  }
  return count;
}

void AddBlueprints(Rows& rows, CratesSlotTypes type, int total) {
  for (const std::string& itemId : LackingBlueprints(type)) {
    if (total <= 0) return;
    const int drawn = DrawnCount(rows, itemId), wanted = Random::Shared().Below(1, total);
    // The wallet doesn't know the rows drawn so far, so the cap is applied to the sum and they are
    // subtracted again. With 3 drawn, 4 wanted and a cap of 5, this adds 2.
    const int count = Own::Wallet().CapBlueprintsCount(drawn + wanted, itemId) - drawn;
    if (count <= 0) continue;
    rows.push_back({itemId, "", Blueprint, count});
    total -= count;
  }
}

void AddSkins(Rows& rows, CratesSlotTypes type, int total) {
  for (const auto& [owner, skins] : LackingSkins(type)) {
    if (total-- <= 0) return;
    // Index 1 exists because LackingSkins() keeps only owners with at least two missing skins.
    rows.push_back({owner, skins[1], Skin, 1});
  }
}

int RoomForBlueprints(CratesSlotTypes type, int most) {
  int room = 0;
  for (const std::string& itemId : LackingBlueprints(type))
    room += Own::Wallet().CapBlueprintsCount(most, itemId);
  // AddBlueprints() can spread a slot over several items, so their room is added up. For a slot of
  // 10, room for 3 and 4 gives 7, while room for 6, 6 and 6 is cut to 10.
  return std::min(room, most);
}

bool FindsSomething(CratesSlotTypes type) {
  return IsBlueprint(type) ? !LackingBlueprints(type).empty() : !LackingSkins(type).Empty();
}

}

Rows RollCrate(const CrateInitSettings& crate) {
  Rows rows;
  for (const CratesSlotTypes type : crate.SlotTypes) {
    // Drawn anew for each slot, so one crate can mix items from different options.
    const CrateOption* option = PickOption(crate);
    const CrateOptionItem* item = option ? option->GetItemByType(type) : nullptr;
    if (!item) continue;
    if (IsBlueprint(type)) {
      AddBlueprints(rows, type, item->ItemCount);
    } else if (IsSkin(type)) {
      AddSkins(rows, type, item->ItemCount);
    } else {
      rows.push_back(*item);
    }
  }
  return rows;
}

int MostBlueprints(const CrateInitSettings& crate) {
  int most = 0;
  for (const CrateOption& option : crate.Options) {
    for (const CrateOptionItem& item : option.Items) {
      if (IsBlueprint(item.ItemType)) most = std::max(most, RoomForBlueprints(item.ItemType, item.ItemCount));
    }
  }
  return most;
}

bool HasNothingNew(const CrateInitSettings& crate) {
  bool asks = false;
  for (const CratesSlotTypes type : crate.SlotTypes) {
    if (!IsBlueprint(type) && !IsSkin(type)) continue;
    if (FindsSomething(type)) return false;
    asks = true;
  }
  return asks;
}
