// The settings of all items, as stored in the custom data of the catalogue. Missing members keep their
// defaults. Names, descriptions, prices, universes and ids come from the catalogue item itself: the parser
// fills them in.
#pragma once

#include "engine/base/json.h"

using PriceTable = OrderedMap<std::string, std::uint32_t>;  // amounts of "GD" (Golds) and "CS" (Credits)

// The stats of a weapon. Upgrade levels add to them, and tournaments replace them.
struct GunStats {
  // For launchers, Range is the radius of the explosion. Their EffectiveRange is only displayed: it is how
  // far they fire when aimed level.
  int Damage, BulletsPerClip, Clips, Range;
  int EffectiveRange;          // full damage up to here
  int MinDamage;               // at the end of the range
  float ReloadTime, FireRate;  // seconds; time between shots
  float BaseSpread, MaxSpread, SpreadPerSecond, DecreaseSpreadPerSec;

  // -1 means "not set": the weapon's template or its base value applies.
  GunStats() : GunStats(-1) {}
  explicit GunStats(int every)
      : Damage(every),
        BulletsPerClip(every),
        Clips(every),
        Range(every),
        EffectiveRange(every),
        MinDamage(every),
        ReloadTime(static_cast<float>(every)),
        FireRate(ReloadTime),
        BaseSpread(ReloadTime),
        MaxSpread(ReloadTime),
        SpreadPerSecond(ReloadTime),
        DecreaseSpreadPerSec(ReloadTime) {}
  FIELDS(GunStats, Damage, BulletsPerClip, Clips, Range, EffectiveRange, MinDamage, ReloadTime, FireRate,
         BaseSpread, MaxSpread, SpreadPerSecond, DecreaseSpreadPerSec)
};

// One upgrade level. Its stats are the total increase over the base values at this level.
struct GunUpgradeSettings : GunStats {
  GunUpgradeSettings() : GunStats(0) {}
  int GunID = -1;
  int MasteryScore = 0;           // needed mastery of the weapon
  int WeaponKits = 0, Parts = 0;  // consumed
  int TimeToUpgrade = 0;          // minutes
  int AccelerateForFreeTime = 0;  // minutes that a rewarded video takes off
  int UpgradeNowPrice = 0;        // Golds
  FIELDS_AFTER(GunStats, GunUpgradeSettings, GunID, MasteryScore, WeaponKits, Parts, TimeToUpgrade,
               AccelerateForFreeTime, UpgradeNowPrice)
};

// Values of 0 or more replace the base values in tournaments.
struct GunTournamentSettings : GunStats {
  FIELDS_AFTER(GunStats, GunTournamentSettings)
};

struct GunInitSettings : GunStats {
  int GunID = -1;
  std::string ItemID;
  int MeleeTypeID = -1;  // the character's melee animation; negative: none
  bool Visible = true;   // listed in the equipment pages
  std::string GunName = "Dummy";
  float MeleeSpeed = 1;
  bool Infinite = false;  // never runs out of ammunition
  std::string PreviewIcon;
  int LevelToUnlock = 0;
  int AccelerateNowPrice = 0, TrialPrice = 0;  // Golds
  PriceTable VirtualCurrencyPrices;
  bool FindInCrates = false;
  int BlueprintsNeeded = 0;  // 0: nothing to assemble
  int Rarity = 0;
  bool InPack = false;  // offered only inside packs
  std::string UniverseName, Description;
  std::vector<std::string> Skins;
  std::vector<GunUpgradeSettings> Upgrade;  // level 1 first
  GunTournamentSettings Tournament;
  bool TournamentOnly = false;           // only available as a tournament's reward
  bool VisibleForInventoryOnly = false;  // shown only when owned
  FIELDS_AFTER(GunStats, GunInitSettings, GunID, ItemID, MeleeTypeID, Visible, GunName, MeleeSpeed, Infinite,
               PreviewIcon, LevelToUnlock, AccelerateNowPrice, TrialPrice, VirtualCurrencyPrices,
               FindInCrates, BlueprintsNeeded, Rarity, InPack, UniverseName, Description, Skins, Upgrade,
               Tournament, TournamentOnly, VisibleForInventoryOnly)
};

struct KillsignInitSettings {
  std::string ItemID, PreviewIcon;
  int LevelToUnlock = 0;
  PriceTable VirtualCurrencyPrices;
  bool InPack = false;
  std::string UniverseName;
  FIELDS(KillsignInitSettings, ItemID, PreviewIcon, LevelToUnlock, VirtualCurrencyPrices, InPack,
         UniverseName)
};

struct SkinDataItem {
  std::string Uid, DisplayName, PreviewIcon;
  bool IsActive = false;  // selected in the equipment pages
  bool InPack = false;
  std::string UniverseName;
  std::string Prefix;   // of the skin's material
  std::string Version;  // such as "1.2"; marked as new if it is newer than the one last seen
  bool TournamentOnly = false, VisibleForInventoryOnly = false;
  PriceTable VirtualCurrencyPrices{{"GD", 0}, {"CS", 0}};
  FIELDS(SkinDataItem, Uid, DisplayName, PreviewIcon, IsActive, InPack, UniverseName, Prefix, Version,
         TournamentOnly, VisibleForInventoryOnly, VirtualCurrencyPrices)
};

struct ConsumableInitSettings {
  std::string ItemID, DisplayName;
  PriceTable VirtualCurrencyPrices;
  std::string PreviewIcon;
  bool isPack = false;  // a pack of another consumable
  std::string packItemID;
  int packItemCount = 0;
  int slotPrice = 0;  // of a second slot
  bool FindInCrates = false;
  int Rarity = 0;
  FIELDS(ConsumableInitSettings, ItemID, DisplayName, VirtualCurrencyPrices, PreviewIcon, isPack, packItemID,
         packItemCount, slotPrice, FindInCrates, Rarity)
};

// A container of the black market or the tournament service, created from the catalogue item itself.
struct ContainerInitSettings {
  std::string ItemId, DisplayName, Description, PreviewIcon;
  bool isBlackMarket = false;
  bool takeDescFromItems = true;  // the description is built from the contents
  // Shared with the catalogue.
  std::shared_ptr<std::vector<std::string>> Items = std::make_shared<std::vector<std::string>>();
  FIELDS(ContainerInitSettings, ItemId, DisplayName, Description, PreviewIcon, isBlackMarket,
         takeDescFromItems, Items)
};

enum class CratesContainerType { Weapon, Armor, Features, Supply, None };
enum class CratesSlotTypes {
  MedKit,
  Grenade,
  ArmorKit,
  WeaponKit,
  Blueprint,
  ArmorBlueprint,
  WeaponBlueprint,
  Part,
  Credits,
  Golds,
  Skin,
  ArmorSkin,
  WeaponSkin,
  Weapon,
  None
};
enum class BoostTypes { Dmg, Exp, Pack, Temp, None };

struct CrateOptionItem {
  std::string ItemID, SkinID;
  CratesSlotTypes ItemType = CratesSlotTypes::None;
  int ItemCount = 0;
  FIELDS(CrateOptionItem, ItemID, SkinID, ItemType, ItemCount)
};

struct CrateOption {
  int Probability = 0;  // its weight among all options
  std::vector<CrateOptionItem> Items;

  bool HasItemInInventoty(CratesSlotTypes type) const {
    return std::any_of(Items.begin(), Items.end(),
                       [type](const auto& item) { return item.ItemType == type; });
  }
  // The first item of this kind; null for None.
  const CrateOptionItem* GetItemByType(CratesSlotTypes type) const {
    const auto found =
        std::find_if(Items.begin(), Items.end(), [type](const auto& item) { return item.ItemType == type; });
    return type == CratesSlotTypes::None || found == Items.end() ? nullptr : &*found;
  }
  FIELDS(CrateOption, Probability, Items)
};

struct CrateInitSettings {
  CratesContainerType ContainerType = CratesContainerType::Weapon;
  std::string ItemID, DisplayName, Description;
  int DropItemsCount = 4;
  std::string PreviewIcon;
  int Rank = 0;  // rarity shown in the store
  std::vector<CratesSlotTypes> SlotTypes;
  std::vector<CrateOption> Options;
  PriceTable VirtualCurrencyPrices;
  FIELDS(CrateInitSettings, ContainerType, ItemID, DisplayName, Description, DropItemsCount, PreviewIcon,
         Rank, SlotTypes, Options, VirtualCurrencyPrices)
};

struct BoostInitSettings {
  std::string ItemID, DisplayName, Description, PreviewIcon;
  std::string PurchaseId;  // the item's own id
  BoostTypes BoostType = BoostTypes::None;
  std::optional<std::uint32_t> UsagePeriod = 0;  // seconds
  std::vector<std::string> Items;                // what a bundle grants
  PriceTable VirtualCurrencyPrices;
  FIELDS(BoostInitSettings, ItemID, DisplayName, Description, PreviewIcon, PurchaseId, BoostType, UsagePeriod,
         Items, VirtualCurrencyPrices)
};

struct PackInitSettings {
  std::string ItemId, DisplayName, Description, PreviewIcon;
  int GoldsCount = 0, CreditsCount = 0;
  bool IsFree = false;     // costs no real money, but maybe Golds
  bool BuyOneTime = true;  // not offered again while owned
  bool TakeDescFromItems = true;
  int IndexNumber = 0;             // position in the store
  std::vector<std::string> Items;  // including "item_gold" and "item_credits" for currency
  PriceTable VirtualCurrencyPrices;
  FIELDS(PackInitSettings, ItemId, DisplayName, Description, PreviewIcon, GoldsCount, CreditsCount, IsFree,
         BuyOneTime, TakeDescFromItems, IndexNumber, Items, VirtualCurrencyPrices)
};

struct LeagueData {
  std::string Name;
  int InitialRating = 0;
  std::string Color;
  int MatchBonus = 0;
  std::string WelcomeReward;  // a crate's id, or empty
  FIELDS(LeagueData, Name, InitialRating, Color, MatchBonus, WelcomeReward)
};

// How to show rewards other than weapons: Golds, Credits, blueprints, kits, parts and skins.
struct BlueprintInitSettings {
  std::string ItemID, DisplayName, Description;
  bool FindInCrates = false;
  std::string PreviewIcon;
  int Rarity = 0;
  std::optional<std::vector<float>> ColorArr;  // red, green, blue, alpha from 0 to 255
  std::vector<std::string> ItemIDs;

  ::Color Color() const {  // transparent black without four values
    if (!ColorArr || ColorArr->size() < 4) return {0, 0, 0, 0};
    const auto& part = *ColorArr;
    return {part[0] / 255, part[1] / 255, part[2] / 255, part[3] / 255};
  }
  FIELDS(BlueprintInitSettings, ItemID, DisplayName, Description, FindInCrates, PreviewIcon, Rarity, ColorArr,
         ItemIDs)
};

struct CurrenciesInitSettings {
  bool NeedBonus = true;  // show the bonus label
  std::string BonusText = "gold_99_free";
  FIELDS(CurrenciesInitSettings, NeedBonus, BonusText)
};

struct PackTournamentRewardsPrizesSkinsInitSettings {
  int Wins = 0;  // tournament wins needed for the next prize skin
  FIELDS(PackTournamentRewardsPrizesSkinsInitSettings, Wins)
};

// One of the four slots of a post-match award box.
struct AwardBoxDataItem {
  int Priority = 0;
  int Frequency = 0;  // applies to matches whose number is a multiple of this
  std::string AwardType;
  int Amount = 0;
  FIELDS(AwardBoxDataItem, Priority, Frequency, AwardType, Amount)
};

struct BotSettingsData {
  struct BotsData {
    std::string CustomizationSet, Name;
    FIELDS(BotsData, CustomizationSet, Name)
  };
  int Version = 0;
  std::vector<BotsData> Bots, Morkins;  // Bots: in the modes against players; Morkins: the monsters
  FIELDS(BotSettingsData, Version, Bots, Morkins)
};
