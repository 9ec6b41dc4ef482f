// The looks of characters, and the items that they can wear. Every character and every item is also a
// complete set: it lists the objects, materials and tattoos that wearing it adds.
#pragma once

#include "services/backend/records/item_settings.h"

// An item's id contains its slot, for example "Kestrun::BodyArmor::Armor2".
inline bool IsOfSlot(const std::string& itemId, const std::string& slot) {
  return itemId.find(slot + "::") != std::string::npos;
}

// The stored look, used in loadouts, and sent along with players and bots.
struct BaseCustomizationSet {
  virtual ~BaseCustomizationSet() = default;              // may point to a whole character
  float HairColorFactor = 0.5f, BeardColorFactor = 0.5f;  // positions on the colour gradients, 0 to 1
  std::vector<std::string> ActiveItems;                   // the character and everything it wears
  bool IsFemaleGender = false;
  int AnimControllerGroup = -1;  // which of a gun's animation groups to use; negative: the gun's own

  void CopyTo(BaseCustomizationSet& target) const {
    if (this != &target) target = *this;
  }
  FIELDS(BaseCustomizationSet, HairColorFactor, BeardColorFactor, ActiveItems, IsFemaleGender,
         AnimControllerGroup)
};

struct CustomizationSet : BaseCustomizationSet {
  struct CustomizationObject {
    std::vector<std::string> Materials;  // by slot; "#" stands for a set's name
    std::string Mesh;
    bool IsLocal = false;  // belongs to the first-person model
    FIELDS(CustomizationObject, Materials, Mesh, IsLocal)
  };
  CustomizationSet() = default;
  explicit CustomizationSet(std::string name) : Name(std::move(name)) {}
  OrderedMap<std::string, std::vector<float>> Tattoos;  // up to four values for each child of the model
  OrderedMap<std::string, CustomizationObject> Objects;
  std::string Name;
  FIELDS_AFTER(BaseCustomizationSet, CustomizationSet, Tattoos, Objects, Name)
};

struct CustomizationDataItem : CustomizationSet {
  std::string Uid, PreviewIcon, UniverseIcon, CharacterUid;
  int LevelToUnlock = 0;
  bool IsActive = false;  // selected in the equipment pages
  bool Visible = true;
  int Rarity = 0;
  bool InPack = false, TournamentOnly = false, VisibleForInventoryOnly = false;
  std::string UniverseName, Description;
  PriceTable VirtualCurrencyPrices{{"GD", 0}, {"CS", 0}};
  FIELDS_AFTER(CustomizationSet, CustomizationDataItem, Uid, PreviewIcon, UniverseIcon, CharacterUid,
               LevelToUnlock, IsActive, Visible, Rarity, InPack, TournamentOnly, VisibleForInventoryOnly,
               UniverseName, Description, VirtualCurrencyPrices)
};

// One wearable piece.
struct BodyPartItem : CustomizationDataItem {
  struct BodyPartItemUpgrade {
    float Amount = 0;  // defence added to the base at this level
    int ArmorKits = 0, Parts = 0;
    int TimeToUpgrade = 0, AccelerateForFreeTime = 0;  // minutes
    int UpgradeNowPrice = 0;                           // Golds
    FIELDS(BodyPartItemUpgrade, Amount, ArmorKits, Parts, TimeToUpgrade, AccelerateForFreeTime,
           UpgradeNowPrice)
  };
  struct BodyPartItemTournament {
    float Amount = 0;  // defence in tournaments, instead of base and upgrades
    FIELDS(BodyPartItemTournament, Amount)
  };
  float Amount = 0;  // defence of an armour piece
  std::vector<std::string> Skins;
  std::vector<BodyPartItemUpgrade> Upgrade;  // level 1 first
  BodyPartItemTournament Tournament;
  int BlueprintsNeeded = 0;                    // 0: nothing to assemble
  int AccelerateNowPrice = 0, TrialPrice = 0;  // Golds
  FIELDS_AFTER(CustomizationDataItem, BodyPartItem, Amount, Skins, Upgrade, Tournament, BlueprintsNeeded,
               AccelerateNowPrice, TrialPrice)
};

struct CustomizationCharacter : CustomizationDataItem {
  struct BodyPart {
    std::vector<std::shared_ptr<BodyPartItem>> Items;  // characters can share the same record

    std::vector<std::shared_ptr<CustomizationDataItem>> ToBaseItems() const {
      return {Items.begin(), Items.end()};
    }
    FIELDS(BodyPart, Items)
  };
  struct Weapon {
    struct WeaponItem {
      int GunID = 0;
      std::string CharacterUid;
      FIELDS(WeaponItem, GunID, CharacterUid)
    };
    std::vector<WeaponItem> Items;  // the first is the character's default
    FIELDS(Weapon, Items)
  };
  BodyPart Hair, Beard, BodyArmor, LegsArmor, Accessories;
  Weapon PrimaryWeapon, Melee, Ammo;
  std::string ItemId, DisplayName;
  FIELDS_AFTER(CustomizationDataItem, CustomizationCharacter, Hair, Beard, BodyArmor, LegsArmor, Accessories,
               PrimaryWeapon, Melee, Ammo, ItemId, DisplayName)
};

struct CustomizationCharacterData {
  struct Consumable {  // what the popup for more consumables offers
    int Amount = 0, Price = 0, SlotPrice = 0;
    FIELDS(Consumable, Amount, Price, SlotPrice)
  };
  std::vector<std::string> LockedUniverses;
  std::vector<std::shared_ptr<CustomizationCharacter>> Characters;
  std::shared_ptr<CustomizationCharacter> TutorCharacter = std::make_shared<CustomizationCharacter>();
  FIELDS(CustomizationCharacterData, LockedUniverses, Characters, TutorCharacter)
};
