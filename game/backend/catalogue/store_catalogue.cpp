// The catalogue becomes typed item settings.
#include "engine/storage/resources.h"
#include "game/ai/morkin_settings.h"
#include "game/backend/account/playfab_store.h"
#include "game/backend/account/requests.h"
#include "game/backend/character/customization.h"

using requests::Backend;

namespace {

// The entries are shared, so copying a list copies pointers and not the settings themselves.
template <class T>
using List = std::vector<std::shared_ptr<T>>;

// What one pass over the catalogue gathers. The rules below fill it, and OnGetCatalogDataSuccess
// puts it in the store's map when the last item is done.
struct ItemLists {
  List<GunInitSettings> weapons;
  List<KillsignInitSettings> killsigns;
  List<BodyPartItem> bodyParts;
  List<ConsumableInitSettings> consumables;
  // The "GameOn" tag decides which of the two lists a container goes into.
  List<ContainerInitSettings> containers, gameOnContainers;
  List<CrateInitSettings> crates;
  List<PackInitSettings> packs;
  List<BoostInitSettings> boosts;
  List<LevelScores> scoresToLevelUp;
  List<std::vector<LeagueData>> leagues;
  List<CustomizationCharacter> characters;
  List<SkinDataItem> skins;
};

// Thrown when a catalogue item lacks a part that its kind can't do without.
// OnGetCatalogDataSuccess catches it together with the JSON errors and skips the item.
struct IllFormed : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// Tags are compared whole and with their case, so "ContainerItem" doesn't count as "Container".
bool HasTag(const CatalogItem& item, std::string_view tag) {
  return std::find(item.Tags.begin(), item.Tags.end(), tag) != item.Tags.end();
}

template <class T>
T CustomData(const CatalogItem& item) {
  // Throws when the text isn't JSON or doesn't fit T.
  return Json::parse(item.CustomData).get<T>();
}

// Gives a reference into the item itself, so use it while the item lives. The name is for the
// warning in the log.
template <class T>
const T& Needed(const std::optional<T>& part, const char* name) {
  if (!part) throw IllFormed(std::string("it has no ") + name);
  return *part;
}

// The reference is to the shared entry and not to a slot of the vector, so it stays valid when the
// list grows.
template <class T>
T& Append(List<T>& list, T settings) {
  return *list.emplace_back(std::make_shared<T>(std::move(settings)));
}

// --- a rule for each kind of item ---

void AddWeapon(const CatalogItem& item, ItemLists& lists) {
  // The custom data is parsed before anything is appended, so a weapon with bad data leaves no
  // entry behind. The item's own fields are set afterwards and win over members of the same name
  // in that data.
  auto& gun = Append(lists.weapons, CustomData<GunInitSettings>(item));
  gun.ItemID = item.ItemId;
  gun.GunName = item.DisplayName;
  gun.VirtualCurrencyPrices = item.VirtualCurrencyPrices;
  gun.Description = item.Description;
  gun.UniverseName = PlayFabStore::GetUniverseName(item.Tags);
}

void AddKillsign(const CatalogItem& item, ItemLists& lists) {
  auto& killsign = Append(lists.killsigns, CustomData<KillsignInitSettings>(item));
  killsign.ItemID = item.ItemId;
  killsign.VirtualCurrencyPrices = item.VirtualCurrencyPrices;
  killsign.UniverseName = PlayFabStore::GetUniverseName(item.Tags);
}

void AddSkin(const CatalogItem& item, ItemLists& lists) {
  auto& skin = Append(lists.skins, CustomData<SkinDataItem>(item));
  skin.Uid = item.ItemId;
  skin.DisplayName = item.DisplayName;
  skin.VirtualCurrencyPrices = item.VirtualCurrencyPrices;
  skin.UniverseName = PlayFabStore::GetUniverseName(item.Tags);
}

// Characters and what they wear keep a price table of their own, which the item's prices go into.
void FillWearable(const CatalogItem& item, CustomizationDataItem& wearable) {
  for (const auto& [code, amount] : item.VirtualCurrencyPrices)
    wearable.VirtualCurrencyPrices.Set(code, amount);
  wearable.Description = item.Description;
  wearable.UniverseName = PlayFabStore::GetUniverseName(item.Tags);
}

// The character gets no body parts here, as the catalogue may list them after it. AddCharacters
// joins them at the end.
void AddCharacter(const CatalogItem& item, ItemLists& lists) {
  auto& character = Append(lists.characters, CustomData<CustomizationCharacter>(item));
  character.ItemId = item.ItemId;
  character.DisplayName = item.DisplayName;
  FillWearable(item, character);
}

void AddBodyPart(const CatalogItem& item, ItemLists& lists) {
  auto& piece = Append(lists.bodyParts, CustomData<BodyPartItem>(item));
  piece.Uid = item.ItemId;
  piece.Name = item.DisplayName;
  FillWearable(item, piece);
}

// Serves the tag "ContainerItem"; the results end up under "Consumables".
void AddConsumable(const CatalogItem& item, ItemLists& lists) {
  auto& consumable = Append(lists.consumables, CustomData<ConsumableInitSettings>(item));
  consumable.ItemID = item.ItemId;
  consumable.DisplayName = item.DisplayName;
  consumable.VirtualCurrencyPrices = item.VirtualCurrencyPrices;
}

// The container is filled as a local and appended last, so one without contents throws before it
// reaches a list.
void AddContainer(const CatalogItem& item, ItemLists& lists) {
  ContainerInitSettings container;
  container.Items = Needed(item.Container, "contents").items;
  container.ItemId = item.ItemId;
  container.DisplayName = item.DisplayName;
  container.Description = item.Description;
  container.isBlackMarket = HasTag(item, "BlackMarket");
  const bool isGameOn = HasTag(item, "GameOn");
  if (isGameOn) {
    // Custom data is read for these containers alone; the others may have none.
    const auto look = CustomData<PackInitSettings>(item);
    container.PreviewIcon = look.PreviewIcon;
    container.takeDescFromItems = look.TakeDescFromItems;
  }
  Append(isGameOn ? lists.gameOnContainers : lists.containers, std::move(container));
}

void AddCrate(const CatalogItem& item, ItemLists& lists) {
  auto& crate = Append(lists.crates, CustomData<CrateInitSettings>(item));
  crate.ItemID = item.ItemId;
  crate.DisplayName = item.DisplayName;
  crate.Description = item.Description;
  crate.VirtualCurrencyPrices = item.VirtualCurrencyPrices;
}

// The custom data comes first and the item's fields go over it. Since the boost is appended last,
// a missing usage period leaves no unfinished one in the list.
void AddBoost(const CatalogItem& item, ItemLists& lists) {
  auto boost = CustomData<BoostInitSettings>(item);
  // The bundle is optional: without it, the items stay as the custom data gave them.
  if (item.Bundle) boost.Items = *item.Bundle->items;
  boost.ItemID = boost.PurchaseId = item.ItemId;
  boost.DisplayName = item.DisplayName;
  boost.Description = item.Description;
  boost.UsagePeriod = Needed(item.Consumption, "usage period").usagePeriod;
  boost.VirtualCurrencyPrices = item.VirtualCurrencyPrices;
  Append(lists.boosts, std::move(boost));
}

// Currency is shown like an item. The entry goes into the catalogue item's own list, too.
void AddPack(const CatalogItem& item, ItemLists& lists) {
  auto pack = CustomData<PackInitSettings>(item);
  // A container's contents go before a bundle's. An item with neither throws and is skipped.
  const auto& contents = item.Container ? *item.Container : Needed(item.Bundle, "contents");
  if (!contents.currencies.Empty()) {
    pack.GoldsCount = static_cast<int>(contents.currencies.Get(PlayerCurrencyType::Golds));
    pack.CreditsCount = static_cast<int>(contents.currencies.Get(PlayerCurrencyType::Credits));
    // An amount of 0 adds no entry: 500 golds and 0 credits bring "item_gold" alone.
    if (pack.GoldsCount > 0) contents.items->push_back("item_gold");
    if (pack.CreditsCount > 0) contents.items->push_back("item_credits");
  }
  // Copied after the currency entries were added; any earlier and the pack wouldn't show them.
  pack.Items = *contents.items;
  pack.ItemId = item.ItemId;
  pack.DisplayName = item.DisplayName;
  pack.Description = item.Description;
  pack.VirtualCurrencyPrices = item.VirtualCurrencyPrices;
  Append(lists.packs, std::move(pack));
}

void AddLevelScores(const CatalogItem& item, ItemLists& lists) {
  Append(lists.scoresToLevelUp, CustomData<LevelScores>(item));
}

// The whole array of one item becomes a single entry, so this is a list of league tables and not
// of leagues.
void AddLeagues(const CatalogItem& item, ItemLists& lists) {
  Append(lists.leagues, CustomData<std::vector<LeagueData>>(item));
}

// The first tag that an item has decides.
struct Rule {
  const char* tag;
  // Gets an item that has the tag, and may throw to have it skipped.
  void (*add)(const CatalogItem&, ItemLists&);
};
// The order matters for an item with several tags: one with both "Skin" and "Weapon" becomes a
// weapon, as that rule stands first. A new kind needs a rule here and a key in itemInitSettings.
constexpr Rule kRules[] = {{"Weapon", AddWeapon},
                           {"Killsign", AddKillsign},
                           {"Skin", AddSkin},
                           {"Character", AddCharacter},
                           {"BodyPartItem", AddBodyPart},
                           {"ContainerItem", AddConsumable},
                           {"Container", AddContainer},
                           {"Crate", AddCrate},
                           {"Boost", AddBoost},
                           {"Pack", AddPack},
                           {"ScoresToLevelUp", AddLevelScores},
                           {"RangeOfLeague", AddLeagues}};

void AddByTag(const CatalogItem& item, ItemLists& lists) {
  const auto rule = std::find_if(std::begin(kRules), std::end(kRules),
                                 [&](const Rule& one) { return HasTag(item, one.tag); });
  // An item without a known tag is passed over and no warning is logged.
  if (rule != std::end(kRules)) rule->add(item, lists);
}

// The catalogue's characters join the packaged ones.
void AddCharacters(const ItemLists& lists) {
  // May be null; the characters still get their items then, but join no common list.
  const auto catalogue = Customization::CharacterData();
  for (const auto& character : lists.characters) {
    if (catalogue) catalogue->Characters.push_back(character);
    // Needs the complete list of body parts, so it can't run while the catalogue is still being
    // sorted.
    Customization::FillCharacterItems(*character, lists.bodyParts);
  }
}

}

void PlayFabStore::GetCatalogData() {
  Backend().Catalog(CatalogName,
                    IfAlive(this,
                            [this](const std::vector<CatalogItem>& items) {
                              // Stored first, because OnGetCatalogDataSuccess reads the member.
                              // GetCombinedInfo follows when the item settings are in place; after
                              // an error neither of them runs.
                              catalogItems = items;
                              Log::Write("PlayFabStore::GetCatalogData " + std::to_string(items.size()));
                              OnGetCatalogDataSuccess();
                              GetCombinedInfo();
                            }),
                    IfAlive(this, [this](const BackendError& error) { OnPlayFabCallbackError(error); }));
}

void PlayFabStore::OnGetCatalogDataSuccess() {
  ItemLists lists;
  // Without a catalogue the loop has nothing to do, and the settings below are replaced with empty
  // lists.
  for (const CatalogItem& item : catalogItems.value_or(std::vector<CatalogItem>())) {
    try {
      // This item is a table of award boxes and has a member of its own. If its data can't be
      // parsed, the exception comes before the assignment and the former table stays.
      if (item.ItemId == "AwardBoxes" && !HasTag(item, "Weapon")) {
        AwardBoxes = CustomData<std::vector<std::vector<AwardBoxDataItem>>>(item);
      } else {
        AddByTag(item, lists);
      }
    } catch (const std::exception& problem) {  // one bad item costs only itself
      Log::Warning("PlayFabStore.OnGetCatalogDataSuccess() " + item.ItemId + ": " + problem.what());
    }
  }
  // Replaces the whole map, so nothing from an earlier catalogue remains. The keys aren't always
  // the tags: "ContainerItem" items are under "Consumables", and "Container" ones under
  // "Containers" or "GameOnContainers". AddCharacters may still change the characters afterwards,
  // since the map shares them with the lists.
  itemInitSettings = {{"Weapon", lists.weapons},
                      {"Killsign", lists.killsigns},
                      {"BodyPartItem", lists.bodyParts},
                      {"Consumables", lists.consumables},
                      {"Containers", lists.containers},
                      {"GameOnContainers", lists.gameOnContainers},
                      {"Crates", lists.crates},
                      {"Packs", lists.packs},
                      {"Boosts", lists.boosts},
                      {"ScoresToLevelUp", lists.scoresToLevelUp},
                      {"RangeOfLeague", lists.leagues},
                      {"Character", lists.characters},
                      {"Skin", lists.skins}};
  // Has to come before AddCharacters, which adds to whatever CharacterData() returns.
  Customization::SetCharacterData(nullptr);
  AddCharacters(lists);
}

// The order of the table decides, not that of the tags: {"VK", "Sundral"} gives "SUNDRAL". Two
// tags lead to "KESTRUN", and an item with none of the tags gets an empty name.
std::string PlayFabStore::GetUniverseName(const std::vector<std::string>& tags) {
  constexpr std::pair<const char*, const char*> kUniverses[] = {{"Kestrun", "KESTRUN"},
                                                                {"KestrunShooter", "KESTRUN"},
                                                                {"Sundral", "SUNDRAL"},
                                                                {"Quorl", "CORRAN_VS_GRAVEMOOR"},
                                                                {"VK", "ULVAR_DRANSK"}};
  for (const auto& [tag, universe] : kUniverses) {
    if (std::find(tags.begin(), tags.end(), tag) != tags.end()) return universe;
  }
  return "";
}

// --- bots and monsters ---

namespace {

constexpr const char *kBots = "Configs/Bots", *kMorkins = "Configs/Morkins";

}

const BotSettingsData& PlayFabStore::BotSettings() {
  // Loaded at the first use. GetBotData sets a value even when the file is missing, so the
  // dereference below holds.
  if (!botSettings) GetBotData();
  return *botSettings;
}

void PlayFabStore::GetBotData() {
  const auto text = Resources::Load<TextResource>(kBots);
  // The path goes along as the name of the text being read. A missing file and unreadable text
  // both end in default settings.
  const auto bots = text ? ReadJson<BotSettingsData>(text->text, kBots) : std::nullopt;
  botSettings = bots.value_or(BotSettingsData());
}

const MorkinSettingsData& PlayFabStore::MorkinSettings() {
  if (!morkinSettings) GetMorkinData();
  return *morkinSettings;
}

void PlayFabStore::GetMorkinData() {
  const CatalogItem* item = GetItemFromCatalog("MorkinSettings");
  // The packaged file is loaded when the catalogue has no such item. An item whose data can't be
  // read leads to the defaults and not to the file.
  const auto text = item ? nullptr : Resources::Load<TextResource>(kMorkins);
  const auto settings = item   ? ReadJson<MorkinSettingsData>(item->CustomData, item->ItemId)
                        : text ? ReadJson<MorkinSettingsData>(text->text, kMorkins)
                               : std::nullopt;
  // Kept from here on, so the source is settled by whether the catalogue had the item at this
  // moment.
  morkinSettings = std::make_shared<MorkinSettingsData>(settings.value_or(MorkinSettingsData()));
}

void PlayFabStore::OnPlayFabCallbackError(const BackendError& error) {
  requests::LogError("PlayFabStore::OnPlayFabCallbackError", error);
  // Too many requests are logged but not reported to the listeners of OnPlayFabError.
  if (error.code != BackendError::kTooManyRequests) OnPlayFabError.Raise(error.Text());
}
