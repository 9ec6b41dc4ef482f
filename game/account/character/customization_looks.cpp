// The catalogue of characters, and the conversion of looks to and from text.
#include "engine/storage/json_kind.h"
#include "game/account/character/customization.h"
#include "game/account/own.h"
#include "game/account/playfab_manager.h"

namespace {

constexpr const char* kCatalogue = "Configs/Customize/Character";

// One catalogue for all avatars. Null means that it must be read on the next use.
std::shared_ptr<CustomizationCharacterData> characterData;

// The packaged characters contain only the IDs of their items. Everything else comes from the backend's
// catalogue.
void FillItems(CustomizationCharacter::BodyPart& part,
               const std::vector<std::shared_ptr<BodyPartItem>>& items, const std::string& characterUid) {
  // The loop below dereferences each entry, so nulls must go first.
  std::erase(part.Items, nullptr);
  for (auto& entry : part.Items) {
    const auto full = std::ranges::find(items, entry->Uid, &BodyPartItem::Uid);
    // An item unknown to the backend keeps its packaged data.
    if (full == items.end()) continue;
    // An item listed for several characters keeps the ID of the first one that claims it.
    if ((*full)->CharacterUid.empty()) (*full)->CharacterUid = characterUid;
    // The entry now shares the backend's object instead of holding a copy.
    entry = *full;
  }
}

}

std::shared_ptr<CustomizationCharacterData> Customization::CharacterData() {
  if (characterData) return characterData;
  const auto read = Resources::ReadFile<CustomizationCharacterData>(kCatalogue);
  if (!read) return nullptr;
  // From here on the catalogue is kept, whether or not its items can be filled in below.
  // SetCharacterData(nullptr) makes the next call read and fill it again.
  characterData = std::make_shared<CustomizationCharacterData>(*read);
  std::vector<std::shared_ptr<BodyPartItem>> items;
  const auto& backend = *PlayFabManager::Instance();
  if (backend.TryGetItemInitSettings("BodyPartItem", items)) {
    for (const auto& character : characterData->Characters) FillCharacterItems(*character, items);
  } else if (backend.IsClientAuthenticated()) {  // the tutorial comes before the first sign-in
    Log::Warning("Customization.CharacterData can't load bodyPartItems");
  }
  return characterData;
}

void Customization::SetCharacterData(std::shared_ptr<CustomizationCharacterData> data) {
  characterData = std::move(data);
}

void Customization::FillCharacterItems(CustomizationCharacter& character,
                                       const std::vector<std::shared_ptr<BodyPartItem>>& items) {
  for (auto* part : {&character.Hair, &character.Beard, &character.Accessories, &character.BodyArmor,
                     &character.LegsArmor}) {
    FillItems(*part, items, character.Uid);
  }
}

std::shared_ptr<CustomizationCharacter> Customization::CharacterOf(const BaseCustomizationSet& look) {
  const auto catalogue = CharacterData();
  if (!catalogue) return nullptr;
  for (const auto& character : catalogue->Characters) {
    const auto& worn = look.ActiveItems;
    // The catalogue's order decides, not the look's: if a look contains two characters, the one
    // listed earlier in the catalogue is returned.
    if (std::find(worn.begin(), worn.end(), character->Uid) != worn.end()) return character;
  }
  return nullptr;
}

std::optional<BaseCustomizationSet> Customization::DeserializeSet(const std::string& text) {
  // A look is a JSON object, so any other text, such as "custom0" or an empty one, is taken for a
  // name and gives no warning.
  if (!text.starts_with('{')) return {};
  try {
    return Json::parse(text).get<BaseCustomizationSet>();
  } catch (const Json::exception& problem) {
    // Broken JSON gives the same result as a name, but leaves a trace in the log.
    Log::Warning(std::string("Customization.DeserializeSet() ") + problem.what());
    return {};
  }
}

std::string Customization::StringifySet(CustomizationSet& set) {
  // This changes the caller's set, too, so the set and its text agree on the armour.
  ApplyLoadoutArmorSet(set.ActiveItems);
  // Converted as its base class, so that only the members of a look are written.
  return JsonText(static_cast<const BaseCustomizationSet&>(set));
}

// Puts the loadout's item into each armour slot, and removes any other item for that slot.
void Customization::ApplyLoadoutArmorSet(std::vector<std::string>& activeItems) {
  const auto loadout = Own::Loadout();
  if (!loadout) return;
  for (const auto& [slot, itemId] : loadout->ArmorSet) {
    const auto isOfSlot = [&slot = slot](const std::string& id) { return IsOfSlot(id, slot); };
    // Adding comes first, because replacing alone would leave a slot without armour empty. For a
    // slot with new armour N, a look {C, old} becomes {C, N}, and {C} also becomes {C, N}. Two old
    // items for one slot would both turn into N.
    if (std::none_of(activeItems.begin(), activeItems.end(), isOfSlot)) activeItems.push_back(itemId);
    std::replace_if(activeItems.begin(), activeItems.end(), isOfSlot, itemId);
  }
}
