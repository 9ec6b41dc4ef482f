/*
 * Builds a loadout apart from the profile, puts it on a figure and saves it. `loadout` holds the
 * weapon and armour ids and `look` what the character wears; Packed joins them by writing `look`
 * into the loadout's CustomizationSet. ShowOn swaps the packed loadout into the profile for the
 * length of the call, while Store leaves it there, adds missing item states and sends the result
 * to the backend. The helpers above the class choose which weapons and armour a newly picked
 * character starts with.
 */
#include "game/menu/equipment/tried_loadout.h"

#include "game/account/catalogue/find_item.h"
#include "game/account/character/customization.h"
#include "game/account/character/worn_gear.h"
#include "game/account/own.h"
#include "game/menu/loadout/loadout_hub.h"

namespace {

// The character and its weapon are created from the profile's current loadout. While this object exists, that
// contains another loadout.
class Shown {
 public:
  // The content is exchanged, not the pointer, so whoever holds the current loadout sees the other
  // one. It must not be null.
  explicit Shown(PlayerSettingsData::LoadoutData loadout)
      : current_(Own::Loadout()), own_(std::exchange(*current_, std::move(loadout))) {}
  ~Shown() { *current_ = own_; }
  Shown(const Shown&) = delete;

 private:
  // The order of these two members matters: own_ is initialized through current_, so current_ has
  // to come first.
  std::shared_ptr<PlayerSettingsData::LoadoutData> current_;
  PlayerSettingsData::LoadoutData own_;
};

// A gun that needs no blueprints still needs a state in the profile to count as built.
bool IsBuilt(int gunId) {
  const auto gun = FindItem<GunInitSettings>(gunId);
  const auto state = Own::Profile()->WeaponOf(gunId);
  return gun && state && (gun->BlueprintsNeeded == 0 || state->Assembled);
}

bool Has(const CustomizationCharacter::Weapon& weapons, int id) {
  return std::ranges::find(weapons.Items, id, &CustomizationCharacter::Weapon::WeaponItem::GunID) !=
         weapons.Items.end();
}
bool Has(const CustomizationCharacter::BodyPart& part, const std::string& uid) {
  return std::ranges::any_of(part.Items, [&](const auto& item) { return item->Uid == uid; });
}

// The player's own weapon if this character can use it, otherwise the first one that the player has built.
int Carried(const CustomizationCharacter::Weapon& weapons, int own) {
  // With 3 and 5 on the list and only 5 built, an own weapon 7 becomes 5. If neither were built it
  // would become 3, the first entry. An empty list leaves 7.
  const auto& items = weapons.Items;
  if (items.empty() || Has(weapons, own)) return own;
  const auto built = std::ranges::find_if(items, IsBuilt, &CustomizationCharacter::Weapon::WeaponItem::GunID);
  return (built == items.end() ? items.front() : *built).GunID;
}

// In a tournament, all items are available. Keeps the player's own item if the character can use it, or
// otherwise the one they had before.
template <class Part, class Id>
Id InCup(const Part& part, const Id& own, const Id& previous, const Id& otherwise) {
  return Has(part, own) ? own : Has(part, previous) ? previous : otherwise;
}

// `held` first becomes what Carried picks, while `own` keeps the old value. In a tournament that
// pick is only the last resort, after the own and the previous weapon. Elsewhere, a changed weapon
// makes the previous one meaningless, so it is reset to -1.
void TakeWeapon(const CustomizationCharacter::Weapon& weapons, int& held, int& previous) {
  const int own = std::exchange(held, Carried(weapons, held));
  if (Own::IsInTournament()) {
    held = InCup(weapons, own, previous, held);
  } else if (held != own) {
    previous = -1;
  }
}

// Remembers the player's own items that `chosen` replaces, so that they return after the tournament.
void RememberReplaced(const PlayerSettingsData::LoadoutData& worn, PlayerSettingsData::LoadoutData& chosen) {
  const auto remember = [](const auto& replaced, const auto& before, const auto& item, auto& previous) {
    // An item that is only available in the tournament already has a previous one.
    if (WornGear::IsOwn(item)) previous = item != replaced && WornGear::IsOwn(replaced) ? replaced : before;
  };
  remember(worn.PrimaryWeaponID, worn.PreviosPrimaryWeaponID, chosen.PrimaryWeaponID,
           chosen.PreviosPrimaryWeaponID);
  remember(worn.Melee, worn.PreviosMelee, chosen.Melee, chosen.PreviosMelee);
  for (const std::string slot : WornGear::kArmorSlots)
    remember(worn.ArmorSet.Get(slot), worn.PreviosArmorSet.Get(slot), chosen.ArmorSet.Get(slot),
             chosen.PreviosArmorSet[slot]);
}

}

// A look that can't be read from the stored text becomes a default set, for which Character has a
// fallback.
TriedLoadout::TriedLoadout(const PlayerSettingsData::LoadoutData& loadout)
    : loadout(loadout),
      look(Customization::DeserializeSet(loadout.CustomizationSet).value_or(BaseCustomizationSet())) {}

TriedLoadout::TriedLoadout(const CustomizationCharacter& character,
                           const PlayerSettingsData::LoadoutData& own)
    : loadout(own), look(character) {
  TakeWeapon(character.PrimaryWeapon, loadout.PrimaryWeaponID, loadout.PreviosPrimaryWeaponID);
  TakeWeapon(character.Melee, loadout.Melee, loadout.PreviosMelee);
  if (!Wears(character.Uid)) look.ActiveItems.push_back(character.Uid);
  for (const auto* part : {&character.Hair, &character.Beard, &character.Accessories}) WearFirst(*part);
  const bool isCup = Own::IsInTournament();
  if (!isCup) loadout.PreviosArmorSet = {};
  for (const std::string slot : WornGear::kArmorSlots) {
    const auto& armor = slot == "BodyArmor" ? character.BodyArmor : character.LegsArmor;
    // A character without armour for a slot keeps what `own` had there, and front() is never
    // called on an empty list.
    if (armor.Items.empty()) continue;
    // Outside a tournament the armour always starts with the first piece, whatever the player wore
    // before.
    const std::string& first = armor.Items.front()->Uid;
    WearArmor(slot,
              isCup ? InCup(armor, own.ArmorSet.Get(slot), own.PreviosArmorSet.Get(slot), first) : first);
  }
}

// Null only if the look is unknown and the catalogue is missing or empty.
std::shared_ptr<CustomizationCharacter> TriedLoadout::Character() const {
  const auto worn = Customization::CharacterOf(look);
  const auto catalogue = Customization::CharacterData();
  return worn || !catalogue || catalogue->Characters.empty() ? worn : catalogue->Characters.front();
}

bool TriedLoadout::Wears(const std::string& uid) const {
  return std::ranges::find(look.ActiveItems, uid) != look.ActiveItems.end();
}

void TriedLoadout::Wear(const CustomizationCharacter::BodyPart& part, const std::string& uid) {
  // Erasing the whole part first, including `uid` itself, leaves one item of it and no duplicates.
  for (const auto& item : part.Items) std::erase(look.ActiveItems, item->Uid);
  look.ActiveItems.push_back(uid);
}

void TriedLoadout::WearFirst(const CustomizationCharacter::BodyPart& part) {
  const bool wearsOne =
      std::ranges::any_of(part.Items, [this](const auto& item) { return Wears(item->Uid); });
  if (!wearsOne && !part.Items.empty()) Wear(part, part.Items.front()->Uid);
}

void TriedLoadout::WearArmor(const std::string& slot, const std::string& uid) {
  // Both places have to change together: the loadout names the piece, and the look is what the
  // character is drawn with.
  loadout.ArmorSet.Set(slot, uid);
  WornGear::PutOn(look, slot, uid);
}

void TriedLoadout::WearSkin(const std::string& slot, const std::string& skinUid) {
  WornGear::PutOnSkin(look, slot, skinUid);
}

PlayerSettingsData::LoadoutData TriedLoadout::Packed() const {
  PlayerSettingsData::LoadoutData packed = loadout;
  packed.CustomizationSet = JsonText(look);
  return packed;
}

void TriedLoadout::ShowOn(Customization& figure) const {
  // Shown dereferences the current loadout, so without one there is nothing to swap.
  if (!Own::Loadout()) return;
  // Must live until both calls below are done, because they rely on the swapped profile. The
  // player's own loadout returns when it goes out of scope.
  const Shown shown(Packed());
  figure.Setup(figure.CurrentLoadoutSet(), true, false, false);
  EquipmentLoadoutController::TakeWeapon(figure);
}

void TriedLoadout::Store() const {
  PlayFabManager& backend = *PlayFabManager::Instance();
  const auto profile = backend.PlayerSettings();
  // A reference into the profile: assigning to it changes the entry that is later written with
  // Loadouts. The current loadout must exist.
  auto& worn = *backend.CurrentLoadout();
  auto chosen = Packed();
  if (Own::IsInTournament()) RememberReplaced(worn, chosen);
  worn = std::move(chosen);
  bool isNew = false;
  for (const auto& [slot, uid] : loadout.ArmorSet) {
    // The lookup adds an empty entry for an unknown uid, which is then given a state for its slot.
    // Items are only sent if that happened.
    auto& state = profile->Items[uid];
    if (state) continue;
    state = std::make_shared<ItemState>(slot);
    isNew = true;
  }
  if (isNew) backend.SetUserData("Items", JsonText(profile->Items), false);
  // Runs after the new loadout is in the profile and before Loadouts is turned into text, so
  // changes it makes there are saved too.
  if (!Own::IsInTournament()) Own::Store().CheckItemsInLoadouts();
  backend.SetUserData("Loadouts", JsonText(profile->Loadouts), true);
}
