// Chooses the set that a character shows: a look given as text, or a named set of a loadout.
#include "game/account/character/customization.h"
#include "game/account/own.h"
#include "game/account/playfab_manager.h"

namespace {

// Followed by the loadout's index: "custom0", "custom1" and so on.
constexpr const char* kLoadoutSet = "custom";
constexpr const char* kPreviewSet = "preview";

template <class Map>
void Merge(Map& into, const Map& from) {
  // NamedSet() merges a character into itself, and a map mustn't be changed while it is iterated
  // over.
  if (&into == &from) return;
  // An entry with the same key is replaced as a whole, so whatever is merged last wins.
  for (const auto& [key, value] : from) into.Set(key, value);
}

// The skin replaces the end of each skinnable material: ".../m_Customization_Set1_skin0" → "..._skin3".
void ApplySkin(const std::vector<std::shared_ptr<SkinDataItem>>& skins, const BodyPartItem& item,
               CustomizationSet& set, const char* skinSlot) {
  const auto skinId = std::find_if(set.ActiveItems.begin(), set.ActiveItems.end(),
                                   [skinSlot](const std::string& id) { return IsOfSlot(id, skinSlot); });
  if (skinId == set.ActiveItems.end()) return;
  // A skin counts only if the armour piece lists it, so a skin left over from other armour has no
  // effect.
  if (std::find(item.Skins.begin(), item.Skins.end(), *skinId) == item.Skins.end()) return;
  const auto skin = std::ranges::find(skins, *skinId, &SkinDataItem::Uid);
  if (skin == skins.end()) return;
  for (const auto& [name, object] : item.Objects) {
    // The armour's objects must already be in the set, because the skin changes the set's
    // materials and not the shared item's.
    for (std::string& material : set.Objects[name].Materials) {
      if (material.find("m_Customization_Set") != std::string::npos)
        material = material.substr(0, material.find("_skin")) + (*skin)->Prefix;
    }
  }
}

void MergeObjects(const std::vector<std::shared_ptr<SkinDataItem>>& skins,
                  const CustomizationCharacter::BodyPart& part, CustomizationSet& set) {
  for (const auto& item : part.Items) {
    if (std::find(set.ActiveItems.begin(), set.ActiveItems.end(), item->Uid) == set.ActiveItems.end())
      continue;
    // Merging comes before the skin, because it would overwrite the skinned materials with the
    // item's own.
    Merge(set.Objects, item->Objects);
    if (IsOfSlot(item->Uid, "BodyArmor")) {
      ApplySkin(skins, *item, set, "BodySkin");
    } else if (IsOfSlot(item->Uid, "LegsArmor")) {
      ApplySkin(skins, *item, set, "LegsSkin");
    }
    Merge(set.Tattoos, item->Tattoos);
  }
}

void MergeCharacter(const std::vector<std::shared_ptr<SkinDataItem>>& skins,
                    const CustomizationCharacter& character, CustomizationSet& set) {
  // The bare character comes first, so that worn items can replace its objects. If an accessory
  // and armour both define an object, the armour's wins, since its slots come later.
  Merge(set.Objects, character.Objects);
  Merge(set.Tattoos, character.Tattoos);
  for (const auto* part : {&character.Hair, &character.Beard, &character.Accessories, &character.BodyArmor,
                           &character.LegsArmor}) {
    MergeObjects(skins, *part, set);
  }
}

}

// In a match, a character keeps the look with which it began its life.
void Customization::OnDataLoaded(const std::shared_ptr<PlayerSettingsData>&) {
  // A preview follows each load of data until the set "preview" has been chosen. Other characters
  // react only if nothing has been set up yet.
  if (isPreview ? currentSetName != kPreviewSet : !setuped) Setup(CurrentLoadoutSet(), true, false, false);
}

std::string Customization::CurrentLoadoutSet() const {
  const auto loadout = Own::Loadout();
  return loadout ? loadout->CustomizationSet : std::string();
}

std::string Customization::StringifyCurrentSet() {
  const auto set = Sets.Get(currentSetName);
  return set ? StringifySet(*set) : std::string();
}

void Customization::ChangeSet(const std::string& setName, bool updateNetwork) {
  PlayFabManager& backend = *PlayFabManager::Instance();
  const auto loadout = backend.CurrentLoadout();
  if (!loadout || !Sets.Contains(setName)) return;
  // StringifyCurrentSet() reads this name, so it must change first. The loadout then stores the
  // look's text, not the set's name.
  currentSetName = setName;
  loadout->CustomizationSet = StringifyCurrentSet();
  backend.SetUserData("Loadouts", JsonText(backend.PlayerSettings()->Loadouts), updateNetwork);
}

// --- choosing what to show ---

void Customization::Setup(const std::string& wanted, bool updateAnyway, bool network, bool AI) {
  const auto settings = PlayFabManager::IsAlive() ? Own::Profile() : nullptr;
  // Without settings nothing is marked as set up, so OnDataLoaded() can still do it later.
  if (!settings) return;
  const auto isShown = [&](const std::string& name) {
    return setuped && name == currentSetName && !updateAnyway;
  };
  // Other players send their look many times per second, so check for changes before parsing it.
  if (network && isShown(wanted)) return;
  const auto look = DeserializeSet(wanted);
  // The player's own look in loadout 2 is called "custom2". A look from the network keeps its
  // whole text as its name, which is what makes the check above work.
  const std::string setName =
      look && !network ? kLoadoutSet + std::to_string(settings->CurrentLoadout) : wanted;
  // A look edited within one loadout keeps its name, so the caller must pass updateAnyway to show
  // the change.
  if (isShown(setName)) return;
  setuped = true;
  // Keep() only replaces sets that exist, so the loadouts' sets must be created before the first
  // look.
  if (Sets.Empty()) FillSets(settings->Loadouts.size());
  const auto& backend = *PlayFabManager::Instance();
  if (!backend.TryGetItemInitSettings("Skin", skinItems) && backend.IsClientAuthenticated())
    Log::Warning("Customization.Setup() can't load skinItems");
  auto set = look ? SetOfLook(*look, setName, network, AI) : nullptr;
  // This also catches a look whose character is unknown. For the player's own loadout, it finds
  // the set kept under that name.
  if (!set) set = NamedSet(setName);
  if (set) Show(*set, network);
}

// The set for a look. Null if the catalogue doesn't contain its character.
std::shared_ptr<CustomizationSet> Customization::SetOfLook(const BaseCustomizationSet& look,
                                                           const std::string& setName, bool network,
                                                           bool AI) {
  auto set = std::make_shared<CustomizationSet>();
  look.CopyTo(*set);
  // A look from the network already contains its owner's armour; this player's loadout mustn't
  // replace it.
  if (!network) ApplyLoadoutArmorSet(set->ActiveItems);
  const auto character = CharacterOf(*set);
  if (!character) return nullptr;
  // The name also serves as the material folder that "#" stands for.
  set->Name = character->Uid;
  MergeCharacter(skinItems, *character, *set);
  Keep(set, setName, network, AI);
  return set;
}

// Records what is shown. The player's own look replaces its loadout's set, and an AI's look takes
// the place of "custom0". Any other look from the network leaves only its text as the current
// name, so that Setup() can skip it when the same text comes again.
void Customization::Keep(const std::shared_ptr<CustomizationSet>& set, const std::string& setName,
                         bool network, bool AI) {
  const std::string first = std::string(kLoadoutSet) + "0";
  if (!network && Sets.Contains(setName)) {
    currentSetName = setName;
    Sets.Set(setName, set);
  } else if (AI && Sets.Contains(first)) {
    currentSetName = first;
    Sets.Set(first, set);
  } else if (network) {
    currentSetName = setName;
  }
}

std::shared_ptr<CustomizationSet> Customization::NamedSet(const std::string& setName) {
  const auto set = Sets.Get(setName);
  if (!set) {
    Log::Warning("Customization.Setup() unknow setName = " + setName);
    return nullptr;
  }
  currentSetName = setName;
  // A set fresh from FillSets() has no items yet, so the tutorial's character is shown in its
  // place.
  if (set->ActiveItems.empty()) {
    const auto catalogue = CharacterData();
    return catalogue ? catalogue->TutorCharacter : nullptr;
  }
  if (const auto character = std::dynamic_pointer_cast<CustomizationCharacter>(set)) {
    // A stored character is completed in place, with its worn items merged into its own objects.
    MergeCharacter(skinItems, *character, *character);
  }
  return set;
}

void Customization::FillSets(std::size_t loadouts) {
  for (std::size_t i = 0; i < loadouts; ++i) {
    const std::string name = kLoadoutSet + std::to_string(i);
    // These start empty and get their contents when Keep() replaces them.
    Sets.Set(name, std::make_shared<CustomizationSet>(name));
  }
}
