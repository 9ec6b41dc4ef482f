// Checks weapons, skins, armour, characters, and what a new player wears.
#include "content/economy/checker.h"
#include "content/models/guns.h"
#include "engine/base/text.h"
#include "game/account/catalogue/universes.h"
#include "game/match/weapons/gun.h"

namespace {

constexpr int kBotRifle = 1, kGrenade = 3;
constexpr float kWidestSpread = 25;        // about ten degrees to each side, at the speed of a bullet
constexpr float kWidestLaunch = 0.4f;      // the same angle, at the speed of a grenade from a launcher
constexpr int kWidestBlast = 12;           // metres
constexpr float kLeastPainted = 1 / 6.0f;  // share of a weapon's surface
constexpr int kKillSigns = 16;
constexpr std::string_view kArmourSlots[] = {"BodyArmor", "LegsArmor"};
constexpr std::string_view kSlots[] = {"BodyArmor", "LegsArmor", "Hair", "Beard", "Accessory"};

// std::begin and std::end make this work for built-in arrays such as kSlots as well as for
// containers.
template <class List, class Value>
bool Holds(const List& list, const Value& value) {
  return std::find(std::begin(list), std::end(list), value) != std::end(list);
}

// A name that isn't among the universes counts as one without a loadout, so it gives false instead
// of an error.
bool HasLoadout(const std::string& universe) {
  const auto found = std::ranges::find(Universes(), universe, &Universe::Name);
  return found != Universes().end() && found->HasLoadout;
}

// True for a version such as "1.20.3".
bool IsVersion(const std::string& text) {
  // There must be at least two parts, and each must be a number: "1.2" passes, but "12" and "1.x"
  // don't.
  const auto numbers = Split(text, ".");
  return numbers.size() > 1 &&
         std::all_of(numbers.begin(), numbers.end(), [](const auto& one) { return ToInt(one).has_value(); });
}

// Both ends are included: "Hair" from 1 to 5 gives Hair1 to Hair5. If from is above to, the list
// is empty.
std::vector<std::string> Numbered(const std::string& start, int from, int to) {
  std::vector<std::string> ids;
  for (int i = from; i <= to; ++i) ids.push_back(start + std::to_string(i));
  return ids;
}

// Returns the items that bots and monsters choose their looks from.
std::vector<std::string> LooksOfBots(const std::string& uid) {
  std::vector<std::string> ids;
  const auto add = [&ids](const std::string& start, std::vector<std::string> names) {
    for (const std::string& name : names) ids.push_back(start + name);
  };
  const std::vector<std::string> heads{"HeadArmor1",  "HeadArmor14", "HeadArmor20", "HeadArmor22",
                                       "HeadArmor23", "HeadArmor25", "HeadArmor26", "HeadArmor27",
                                       "HeadArmor30", "NoAccessory"};
  // Characters in one branch share the same looks. This branch gives 30 ids: 5 hairs, 5 beards, 4
  // body armours, 3 leg armours, 10 heads and 3 single items. A uid that no branch names gets an
  // empty list, so CheckCharacters demands no looks of it.
  if (uid == "Character_01" || uid == "Character_02" || uid == "Character_20") {
    add("Kestrun::Hair::", Numbered("Hair", 1, 5));
    add("Kestrun::Beard::", Numbered("Beard", 1, 5));
    add("Kestrun::BodyArmor::", Numbered("Armor", 1, 4));
    add("Kestrun::LegsArmor::", Numbered("Armor", 1, 3));
    add("Kestrun::Accessory::", heads);
    add("Kestrun::", {"Hair::NoHair", "Beard::NoBeard", "Accessory::HeadArmor0"});
  } else if (uid == "Character_14") {
    add("Quorl::Accessory::", heads);
    add("Quorl::",
        {"Hair::CorranHair1", "Beard::NoBeard", "BodyArmor::Armor5Corran", "LegsArmor::Armor5Corran"});
  } else if (uid == "Character_17" || uid == "Character_18" || uid == "Character_24") {
    // These characters mix two universes: hair and body armour come from Quorl, the rest from
    // Sundral. The prefixes must match the ids in the characters' lists exactly.
    add("Quorl::", {"Hair::MorkinHair1", "BodyArmor::NoArmorMorkin", "BodyArmor::Armor1Morkin"});
    add("Sundral::", {"Hair::NoHair", "Beard::NoBeard", "LegsArmor::NoArmor", "Accessory::NoAccessory"});
  }
  return ids;
}

}

// Returns the share of the weapon's surface that skins cover.
float Checker::DemandModel(const std::string& gun, const std::string& itemId) {
  try {
    return PaintedShare(gun);
  } catch (const std::exception& problem) {
    Demand(false, itemId, std::string("has a Template that can't be built: ") + problem.what());
    // 1 means fully painted. With it, a weapon whose model can't be built gets only the complaint
    // above, and not another one for each of its sold skins.
    return 1;
  }
}

void Checker::CheckWeapons() {
  std::set<int> guns;
  for (const auto& [item, gun] : weapons_) {
    const std::string& id = item.ItemId;
    const WeaponMake make = content_.weapons.Get(gun.GunID);
    // An unknown Type leaves this empty, and an empty optional equals no enumerator. Such a weapon
    // is then checked as neither a knife nor a launcher, and gets its own complaint below.
    const auto type = EnumFrom<kv_Gun::weaponType>(make.Type);
    const bool isMelee = type == kv_Gun::weaponType::Knife, isLauncher = type == kv_Gun::weaponType::Launcher;
    const float widest = isLauncher ? kWidestLaunch : kWidestSpread;
    Demand(content_.weapons.Contains(gun.GunID), id, "has no weapon template for its GunID");
    // insert returns false in second if an earlier weapon already has this GunID. The set is used
    // again after the loop.
    Demand(guns.insert(gun.GunID).second, id, "shares its GunID with another weapon");
    Demand(type.has_value(), id, "has an unknown Type");
    Demand(gun.EffectiveRange > 0, id, "needs an EffectiveRange above 0");
    // A launcher is exempt because its Range is the radius of its explosions, which needn't exceed
    // the distance at which it is effective.
    Demand(isLauncher || gun.Range > gun.EffectiveRange, id, "needs Range > EffectiveRange");
    Demand(gun.FireRate > 0 && gun.ReloadTime > 0, id, "needs FireRate and ReloadTime above 0");
    Demand(gun.Damage > 0 && gun.MinDamage >= 0 && gun.MinDamage <= gun.Damage, id,
           "needs a Damage above 0 and a MinDamage up to it");
    // A BulletsPerClip of -1 passes without clips. Any other value must be above 0 and needs
    // either Infinite or spare clips: 30 bullets with 0 clips fail unless the gun is Infinite.
    Demand(gun.BulletsPerClip == -1 || (gun.BulletsPerClip > 0 && (gun.Infinite || gun.Clips > 0)), id,
           "has no ammunition");
    Demand(gun.SpreadPerSecond >= 0 && gun.DecreaseSpreadPerSec >= 0, id,
           "needs a SpreadPerSecond and a DecreaseSpreadPerSec of at least 0");
    // For a launcher, a spread from 0.1 to 0.4 passes and one from 0.1 to 5 doesn't. For other
    // weapons the second is fine, as their limit is 25.
    Demand(gun.BaseSpread >= 0 && gun.BaseSpread <= gun.MaxSpread && gun.MaxSpread <= widest, id,
           Format("needs 0 <= BaseSpread <= MaxSpread <= {0}", widest));
    // Comparing two bools demands both directions at once: a Knife with a MeleeTypeID of -1 fails,
    // and so does a rifle with 0.
    Demand(isMelee == (gun.MeleeTypeID >= 0), id, "needs a MeleeTypeID if it is a Knife, and none otherwise");
    Demand(!isMelee || (gun.BulletsPerClip == -1 && gun.Infinite && gun.GunID > 0), id,
           "is a Knife, so it needs Infinite, a BulletsPerClip of -1 and a GunID above 0");
    Demand(!isLauncher || gun.Range <= kWidestBlast, id,
           Format("is a Launcher, so its Range is the radius of its explosions: at most {0}", kWidestBlast));
    // This reads "if it is the grenade, then ...": for other ids the first half is true, and the
    // rest isn't evaluated. The neighbouring checks for one kind of weapon have the same form.
    Demand(gun.GunID != kGrenade || (gun.Infinite && gun.BulletsPerClip == 1), id,
           "is the grenade, so it needs Infinite and a BulletsPerClip of 1");
    Demand(gun.GunID != kBotRifle || (gun.Range >= 40 && gun.Range <= 60), id,
           "is the bots' rifle, so it needs a Range from 40 to 60");
    // Together with the next check this makes a chain: blueprints need a TrialPrice, and a
    // TrialPrice needs upgrade levels. So a weapon with blueprints needs levels as well.
    Demand(gun.BlueprintsNeeded == 0 || gun.TrialPrice > 0, id, "needs blueprints, so it needs a TrialPrice");
    Demand(gun.TrialPrice == 0 || !gun.Upgrade.empty(), id, "has a TrialPrice, so it needs upgrade levels");
    const float painted = DemandModel(make.Template, id);
    for (const std::string& skin : gun.Skins) {
      DemandItem(skin, id);
      // The first Find guards the second: a skin that isn't in the catalogue counts as not sold,
      // so its visibility isn't judged.
      const bool isSold = Find(skin) && !Find(skin)->VirtualCurrencyPrices.Empty();
      // The limit is about 0.167. On a weapon of which skins cover 0.15, each skin with a price
      // gets a complaint; skins without a price may be less visible.
      Demand(!isSold || painted >= kLeastPainted, skin, "is sold, but hardly visible on " + id);
    }
    // In this item's name, 38 stands for the medikit, not for a gun.
    Demand(id != "kestrunShooter_weapon_38" || gun.GunID != 38, id, "can't have the GunID 38");
  }
  // Must stay after the loop, which fills guns. The set holds the GunIDs of weapons in the
  // catalogue, so a template alone isn't enough.
  for (const int needed : {kBotRifle, kGrenade, 15, 34})
    Need(guns.contains(needed), "Configs/Weapons", Format("lacks gun {0}, which the game hands out", needed));
}

// The pages that sell skins and kill signs only charge Golds. With a price in Credits, the item would be
// free.
void Checker::DemandGoldsOnly(const CatalogItem& item) {
  const PriceTable& prices = item.VirtualCurrencyPrices;
  // An item without prices passes, because it isn't sold. Otherwise GD must be the only entry: GD
  // together with CS fails by the size, and CS alone fails because there is no amount of GD.
  Demand(prices.Empty() || (prices.Size() == 1 && prices.Get("GD") > 0), item.ItemId,
         "can only be sold for Golds");
}

void Checker::CheckSkins() {
  for (const auto& [item, skin] : Tagged<SkinDataItem>("Skin")) {
    const auto words = Split(item.ItemId, "::");
    // For "Kestrun::WeaponSkin::GunID12::Red" there are four words, and substr(5) cuts "GunID" off
    // the third, which leaves "12". The size has to be tested first, since the later conditions
    // read words by position.
    const bool isGunSkin = words.size() == 4 && words[1] == "WeaponSkin" && words[2].starts_with("GunID") &&
                           ToInt(words[2].substr(5)).has_value();
    const bool isArmourSkin = words.size() == 4 && (words[1] == "BodySkin" || words[1] == "LegsSkin");
    Demand(isGunSkin || isArmourSkin, item.ItemId,
           "isn't named Universe::WeaponSkin::GunIDn::Name or like armour");
    Demand(skin.Prefix.starts_with("_skin"), item.ItemId, "needs a Prefix that begins with \"_skin\"");
    Demand(IsVersion(skin.Version), item.ItemId, "needs a dotted Version");
    DemandGoldsOnly(item);
  }
}

void Checker::CheckArmourAndLooks() {
  for (const auto& [item, piece] : Tagged<BodyPartItem>("BodyPartItem")) {
    const auto words = Split(item.ItemId, "::");
    Demand(words.size() == 3 && Holds(kSlots, words[1]), item.ItemId, "isn't named Universe::Slot::Name");
    Demand(piece.BlueprintsNeeded == 0 || piece.TrialPrice > 0, item.ItemId,
           "needs blueprints, so it needs a TrialPrice");
    Demand(piece.TrialPrice == 0 || !piece.Upgrade.empty(), item.ItemId,
           "has a TrialPrice, so it needs upgrade levels");
    for (const std::string& skin : piece.Skins) DemandItem(skin, item.ItemId);
  }
  for (int i = 0; i < kKillSigns; ++i) {
    // The format pads to two digits, so the ids run from image_killsign_00 to image_killsign_15.
    const std::string id = Format("image_killsign_{0:00}", i);
    const CatalogItem* sign = Find(id);
    Demand(sign && sign->HasTag("Killsign"), id, "is missing from the kill signs");
  }
  for (const auto& [item, sign] : Tagged<KillsignInitSettings>("Killsign")) {
    DemandGoldsOnly(item);
    Demand(sign.PreviewIcon == item.ItemId, item.ItemId, "needs a PreviewIcon that is the same as its id");
    // Free takes all three: no level above 1, no pack that it comes with, and no price. A sign
    // without a price can still be locked by its level or its pack.
    const bool isFree = sign.LevelToUnlock <= 1 && !sign.InPack && item.VirtualCurrencyPrices.Empty();
    Demand(item.ItemId != "image_killsign_00" || isFree, item.ItemId,
           "is every player's first kill sign, so it must be free");
  }
}

// The price for getting an item immediately doesn't depend on how many blueprints the player already has, so
// it mustn't be higher than that of all its blueprints.
template <class Item>
void Checker::DemandFairPrice(const CatalogItem& item, const Item& data) {
  const CatalogItem* sheet = Find("blueprints");
  const std::int64_t price = sheet ? sheet->VirtualCurrencyPrices.Get("GD") : 0;
  // If a blueprint costs 5 Golds and 20 are needed, the limit is 100: a price of 100 passes and
  // 101 doesn't. Without a price for blueprints, or if none are needed, there is nothing to
  // compare. The 64-bit price makes the product 64-bit too.
  Demand(price <= 0 || data.AccelerateNowPrice <= price * data.BlueprintsNeeded || data.BlueprintsNeeded == 0,
         item.ItemId, "has an AccelerateNowPrice above the price of all its blueprints");
}

// Fairness: items that only come with packs or prizes may look better than those that everyone can earn, but
// mustn't have better values.
void Checker::CheckFairness() {
  // DemandFairPrice accepts everything while blueprints have no price in Golds, so that price has
  // to be demanded here.
  if (const CatalogItem* sheet = Find("blueprints"))
    Demand(sheet->VirtualCurrencyPrices.Get("GD") > 0, sheet->ItemId, "needs a price in Golds");
  struct Rival {
    std::string itemId;
    std::string kind;
    float value;
    bool isSpecial;
  };
  std::vector<Rival> rivals;
  for (const auto& [item, gun] : weapons_) {
    DemandFairPrice(item, gun);
    // FireRate works as the time between shots: 30 damage at 0.1 gives 300, and at 0.2 only 150.
    // The lower bound of 0.01 prevents a division by zero for weapons whose FireRate is 0.
    const float power = static_cast<float>(gun.Damage) / std::max(gun.FireRate, 0.01f);
    if (gun.Visible)
      rivals.push_back(
          {item.ItemId, gun.MeleeTypeID >= 0 ? "melee" : "gun", power, gun.InPack || gun.TournamentOnly});
  }
  for (const auto& [item, piece] : Tagged<BodyPartItem>("BodyPartItem")) {
    DemandFairPrice(item, piece);
    if (piece.Amount > 0)
      rivals.push_back({item.ItemId, item.ItemClass, piece.Amount, piece.InPack || piece.TournamentOnly});
  }
  std::map<std::string, float> earned;  // the best value of each kind that players can earn
  for (const Rival& one : rivals) {
    // The first access to a kind creates it with 0. So if a kind has only special items, its best
    // stays 0, and each of them with a value above 0 gets a complaint.
    if (!one.isSpecial) earned[one.kind] = std::max(earned[one.kind], one.value);
  }
  // Needs a second pass, because the best values are known only after all rivals have been seen. A
  // special item may equal the best one but not exceed it.
  for (const Rival& one : rivals)
    Demand(one.value <= earned[one.kind], one.itemId, "is better than everything that players can earn");
}

void Checker::CheckCharacters() {
  std::map<std::string, CustomizationCharacter> characters;
  // Characters from both sources end up in one map by uid, so the loops below treat them alike.
  for (const auto& character : content_.characters.Characters) characters[character->Uid] = *character;
  for (const auto& [item, character] : Tagged<CustomizationCharacter>("Character")) {
    // Has to run before the item is stored, or each character would count as its own duplicate.
    Demand(!characters.contains(item.ItemId), item.ItemId,
           "is in economy/characters and also in Configs/Customize/Character");
    Demand(character.Uid == item.ItemId, item.ItemId, "needs a Uid that is the same as its id");
    characters[item.ItemId] = character;
  }
  for (const char* uid : {"Character_01", "Character_02", "Character_03", "Character_13", "Character_14",
                          "Character_15", "Character_17", "Character_18", "Character_20", "Character_24"}) {
    Need(characters.contains(uid), uid, "is missing from the characters");
  }
  // Skin banners refer to weapons by their position in these lists, so the lists mustn't get shorter.
  const std::map<std::string, std::size_t> fewestWeapons{
      {"Character_01", 8}, {"Character_03", 6}, {"Character_15", 4}};
  std::set<int> held;
  // An unknown piece in a character's lists is only a complaint about the file: it can't be chosen, but the
  // character can.
  const auto demandListed = [this](bool isKnown, const std::string& what, const std::string& uid) {
    // at throws for a key that is absent, and it is evaluated even if isKnown is true. So each uid
    // whose lists have entries must be in files.
    Demand(isKnown, content_.files.at(uid), "lists the unknown " + what + " for " + uid);
  };
  for (const auto& [uid, character] : characters) {
    // "Character_" has 10 letters, so "Character_07" gives "07". Any other uid gives an empty
    // text, which fails the test of the size below.
    const auto number = uid.starts_with("Character_") ? uid.substr(10) : std::string();
    Need(number.size() == 2 && ToInt(number) && character.Name == uid, uid,
         "needs a Uid like \"Character_01\", and the same Name");
    Need(character.UniverseName.empty() ||
             std::ranges::count(Universes(), character.UniverseName, &Universe::Name) > 0,
         uid, "has the unknown UniverseName " + character.UniverseName);
    Demand(character.Visible || !HasLoadout(character.UniverseName), uid,
           "isn't Visible, so its universe mustn't have a loadout: its items would appear in players' lists");
    const auto places = fewestWeapons.find(uid);
    // Characters that aren't in the table pass. Character_03 passes with 6 primary weapons and
    // fails with 5. The comparison with end() must come first, because places can't be
    // dereferenced there.
    Demand(places == fewestWeapons.end() || character.PrimaryWeapon.Items.size() >= places->second, uid,
           "has too few primary weapons");
    Need(!character.PrimaryWeapon.Items.empty(), uid, "has no primary weapon");
    Need(!character.Melee.Items.empty(), uid, "has no melee weapon");
    // Collects the pieces of all five lists, since the looks of bots are full ids that can belong
    // to any slot.
    std::set<std::string> pieces;
    for (const auto* part : {&character.Hair, &character.Beard, &character.BodyArmor, &character.LegsArmor,
                             &character.Accessories}) {
      for (const auto& piece : part->Items) {
        demandListed(Find(piece->Uid) != nullptr, piece->Uid, uid);
        pieces.insert(piece->Uid);
      }
    }
    Need(!character.BodyArmor.Items.empty() && !character.LegsArmor.Items.empty() &&
             !character.Accessories.Items.empty(),
         uid, "needs something for chest, legs and head");
    for (const std::string& look : LooksOfBots(uid))
      Demand(pieces.contains(look), uid, "lacks an item that bots wear: " + look);
    for (const auto* list : {&character.PrimaryWeapon, &character.Melee, &character.Ammo}) {
      for (const auto& weapon : list->Items) {
        // Gathers the guns of all characters, including those listed as Ammo. The loop after this
        // one can judge a weapon only when the set is complete: one character who holds it is
        // enough.
        held.insert(weapon.GunID);
        demandListed(content_.weapons.Contains(weapon.GunID), Format("gun {0}", weapon.GunID), uid);
      }
    }
  }
  for (const auto& [item, gun] : weapons_) {
    Demand(!gun.Visible || held.contains(gun.GunID), item.ItemId,
           "isn't in any character's list, so nobody can carry it");
  }
}

// Everything that a new player wears must be unlocked, assembled, and have all of its blueprints.
void Checker::DemandWorn(const BaseItemState* state, const std::string& itemId, int level,
                         int blueprintsNeeded) {
  const std::string player = "Configs/PlayerState";
  // A level equal to the player's current one counts as unlocked.
  Need(level <= content_.newPlayer.Progress.CurrentLevel, player,
       "wears " + itemId + ", which is still locked");
  // state may be null if the profile has none for the item. It is tested first, so that the
  // members are read only from an existing state.
  Need(state && state->ItemID == itemId && state->Assembled && state->Blueprints >= blueprintsNeeded, player,
       "wears " + itemId + ", which needs a state with Assembled and all Blueprints");
}

void Checker::DemandLoadout(const PlayerSettingsData::LoadoutData& loadout, const std::string& universe) {
  const std::string player = "Configs/PlayerState";
  for (const int held : {loadout.PrimaryWeaponID, loadout.Melee})
    Need(content_.backend.FindGun(held) != nullptr, player, Format("refers to the unknown gun {0}", held));
  for (const auto& [item, gun] : weapons_) {
    if (gun.GunID != loadout.PrimaryWeaponID && gun.GunID != loadout.Melee) continue;
    const auto& states = content_.newPlayer.Weapons;
    // The states are pointers; the projection still works because std::invoke dereferences them.
    // If no state has this GunID, DemandWorn gets null and reports it.
    const auto state = std::ranges::find(states, gun.GunID, &WeaponState::GunID);
    DemandWorn(state == states.end() ? nullptr : state->get(), item.ItemId, gun.LevelToUnlock,
               gun.BlueprintsNeeded);
  }
  for (const std::string_view slot : kArmourSlots) {
    const std::string pieceId = loadout.ArmorSet.Get(slot);
    const CatalogItem* item = Find(pieceId);
    // The middle word of the id must be the slot: "Kestrun::BodyArmor::Armor1" fits BodyArmor but
    // not LegsArmor. An id that isn't in the catalogue is not split.
    Need(item && Split(pieceId, "::").at(1) == slot, player,
         "lacks " + std::string(slot) + " for " + universe);
    const auto piece = item ? Read<BodyPartItem>(*item) : std::nullopt;
    if (piece) {
      DemandWorn(content_.newPlayer.Items.Get(pieceId).get(), pieceId, piece->LevelToUnlock,
                 piece->BlueprintsNeeded);
    }
  }
  const auto look = ReadJson<BaseCustomizationSet>(loadout.CustomizationSet, player);
  const auto& characters = content_.characters.Characters;
  // One match is enough: some character of this universe must have its Uid among the active items.
  // The set itself is JSON within a text, and if it can't be read, the search is skipped.
  Need(look && std::any_of(characters.begin(), characters.end(),
                           [&](const auto& one) {
                             return one->UniverseName == universe && Holds(look->ActiveItems, one->Uid);
                           }),
       player, "has no character of " + universe + " in the loadout for it");
}

void Checker::CheckNewPlayer() {
  const std::string player = "Configs/PlayerState";
  const PlayerSettingsData& profile = content_.newPlayer;
  const auto universes = LoadoutUniverses();
  Need(profile.CurrentLoadout >= 0 && profile.CurrentLoadout < std::ssize(profile.Loadouts), player,
       "has a CurrentLoadout that doesn't exist");
  Need(profile.Loadouts.size() == universes.size(), player, "needs a loadout for each universe that has one");
  // Loadouts and universes are paired by position, so their order must agree. The smaller size
  // keeps the loop within both lists when the check above finds different counts.
  for (std::size_t i = 0; i < std::min(profile.Loadouts.size(), universes.size()); ++i)
    DemandLoadout(*profile.Loadouts[i], universes[i].Name);
  for (const char* slot : {"MedKit", "Grenade"}) {
    Need(profile.Slots.Get(slot) == 1, player, std::string("needs one slot for ") + slot);
  }
  for (const char* key : {"MedKit", "Grenade", "BoostDamage", "BoostExperience"}) {
    Need(profile.Items.Contains(key), player, std::string("lacks the state of ") + key);
  }
  // The cheapest trial and the cheapest upgrade are searched separately and may belong to
  // different weapons. If no unlocked weapon offers one of them, INT_MAX remains, and the sum
  // exceeds any ordinary balance.
  int trial = INT_MAX, upgrade = INT_MAX;
  for (const auto& [item, gun] : weapons_) {
    if (gun.LevelToUnlock > profile.Progress.CurrentLevel) continue;
    if (gun.TrialPrice > 0) trial = std::min(trial, gun.TrialPrice);
    if (!gun.Upgrade.empty()) upgrade = std::min(upgrade, gun.Upgrade.front().UpgradeNowPrice);
  }
  // A trial for 20 and an upgrade for 30 need a balance of at least 50. The sum is 64-bit because
  // two values of INT_MAX would overflow an int.
  Demand(std::int64_t{trial} + upgrade <= content_.backend.rules.startBalances.Get("GD"), "economy/rules",
         "gives a new player too few Golds for a first trial and a first upgrade");
}
