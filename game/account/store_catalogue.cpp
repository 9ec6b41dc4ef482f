// Converts the catalogue to typed item settings.
#include "game/account/catalogue/universes.h"
#include "game/account/character/customization.h"
#include "game/account/playfab_store.h"
#include "game/account/requests.h"

using requests::Backend;

namespace {

// Records are shared, not copied. A character in itemInitSettings is the same object that
// AddCharacters fills and hands to the customization data.
template <class T>
using List = std::vector<std::shared_ptr<T>>;

// Collects the typed records of one catalogue load. OnGetCatalogDataSuccess fills it and then
// hands the lists to itemInitSettings under their names.
struct ItemLists {
  List<GunInitSettings> weapons;
  List<KillsignInitSettings> killsigns;
  List<BodyPartItem> bodyParts;
  List<ConsumableInitSettings> consumables;
  List<ContainerInitSettings> containers, gameOnContainers;
  List<CrateInitSettings> crates;
  List<PackInitSettings> packs;
  List<BoostInitSettings> boosts;
  List<LevelScores> scoresToLevelUp;
  List<std::vector<LeagueData>> leagues;
  List<CustomizationCharacter> characters;
  List<SkinDataItem> skins;
};

template <class T>
T CustomData(const CatalogItem& item) {
  // Throws if the text isn't valid JSON or doesn't fit the record. OnGetCatalogDataSuccess catches
  // that and skips the item.
  return Json::parse(item.CustomData).get<T>();
}

const CatalogItem::Contents& ContentsOf(const std::optional<CatalogItem::Contents>& contents) {
  // The wording continues the warning in OnGetCatalogDataSuccess, which puts the item's ID and a
  // colon before it.
  if (!contents || !contents->items) throw std::runtime_error("it has no contents");
  return *contents;
}

template <class T>
T& Append(List<T>& list, T settings) {
  // The reference leads to the record on the heap, so it stays valid when the list grows.
  return *list.emplace_back(std::make_shared<T>(std::move(settings)));
}

// Copies all fields that the record shares with the catalogue item. They override its custom data.
template <class T>
void Describe(T& settings, const CatalogItem& item) {
  // The tests run at compile time, so a record type simply goes without the fields it doesn't
  // have. Both spellings of the ID occur among the records.
  if constexpr (requires { settings.ItemID; }) settings.ItemID = item.ItemId;
  if constexpr (requires { settings.ItemId; }) settings.ItemId = item.ItemId;
  if constexpr (requires { settings.DisplayName; }) settings.DisplayName = item.DisplayName;
  if constexpr (requires { settings.Description; }) settings.Description = item.Description;
  if constexpr (requires { settings.UniverseName; })
    settings.UniverseName = PlayFabStore::GetUniverseName(item.Tags);
  if constexpr (std::derived_from<T, CustomizationDataItem>) {  // adds to the record's own prices
    // Sets the prices one by one. If the record has A = 5 and B = 7 and the catalogue has A = 10,
    // the result is A = 10 and B = 7. In the branch below, the catalogue's list replaces the
    // record's, leaving A = 10 alone.
    for (const auto& [code, amount] : item.VirtualCurrencyPrices)
      settings.VirtualCurrencyPrices.Set(code, amount);
  } else if constexpr (requires { settings.VirtualCurrencyPrices; }) {
    settings.VirtualCurrencyPrices = item.VirtualCurrencyPrices;
  }
}

template <class T>
T SettingsOf(const CatalogItem& item) {
  // The custom data must be read first, because Describe then overwrites the shared fields. The
  // other way round, the custom data would replace the whole record.
  T settings = CustomData<T>(item);
  Describe(settings, item);
  return settings;
}

// --- how each kind of item is added ---

template <auto list>
void Add(const CatalogItem& item, ItemLists& lists) {
  using Record = typename std::decay_t<decltype(lists.*list)>::value_type::element_type;
  // The record type follows from the list named in the template argument, so a simple kind needs
  // just a row in kRules. For leagues the record is a plain vector without shared fields, and
  // Describe changes nothing.
  Append(lists.*list, SettingsOf<Record>(item));
}

void AddWeapon(const CatalogItem& item, ItemLists& lists) {
  // Append returns the stored record, so the name is set on the one in the list.
  Append(lists.weapons, SettingsOf<GunInitSettings>(item)).GunName = item.DisplayName;
}

void AddSkin(const CatalogItem& item, ItemLists& lists) {
  Append(lists.skins, SettingsOf<SkinDataItem>(item)).Uid = item.ItemId;
}

void AddBodyPart(const CatalogItem& item, ItemLists& lists) {
  auto& piece = Append(lists.bodyParts, SettingsOf<BodyPartItem>(item));
  piece.Uid = item.ItemId;
  piece.Name = item.DisplayName;
}

void AddContainer(const CatalogItem& item, ItemLists& lists) {
  // Starts from an empty record: custom data isn't read for ordinary containers, so theirs may be
  // missing or in another form.
  ContainerInitSettings container;
  Describe(container, item);
  container.Items = ContentsOf(item.Container).items;
  container.isBlackMarket = item.HasTag("BlackMarket");
  const bool isGameOn = item.HasTag("GameOn");
  if (isGameOn) {
    // Read as a pack's settings, because just the icon and the description flag are taken from it.
    // Unreadable data drops the whole container.
    const auto look = CustomData<PackInitSettings>(item);
    container.PreviewIcon = look.PreviewIcon;
    container.takeDescFromItems = look.TakeDescFromItems;
  }
  // The container goes into exactly one of the two lists.
  Append(isGameOn ? lists.gameOnContainers : lists.containers, std::move(container));
}

void AddBoost(const CatalogItem& item, ItemLists& lists) {
  auto boost = SettingsOf<BoostInitSettings>(item);
  boost.PurchaseId = item.ItemId;
  // A boost may lack a bundle, but a bundle without an item list throws.
  if (item.Bundle) boost.Items = *ContentsOf(item.Bundle).items;
  // Thrown before Append, so an incomplete boost doesn't reach the list.
  if (!item.Consumption) throw std::runtime_error("it has no usage period");
  boost.UsagePeriod = item.Consumption->usagePeriod;
  Append(lists.boosts, std::move(boost));
}

// Shows currency like an item of the pack. This also adds it to the catalogue item's own list.
void AddPack(const CatalogItem& item, ItemLists& lists) {
  auto pack = SettingsOf<PackInitSettings>(item);
  // The container's contents take precedence over the bundle's. With neither, ContentsOf throws
  // and the pack is skipped.
  const auto& contents = ContentsOf(item.Container ? item.Container : item.Bundle);
  if (!contents.currencies.Empty()) {
    pack.GoldsCount = static_cast<int>(contents.currencies.Get(PlayerCurrencyType::Golds));
    pack.CreditsCount = static_cast<int>(contents.currencies.Get(PlayerCurrencyType::Credits));
    // One entry stands for the currency whatever the amount. A pack with 100 golds and 0 credits
    // gets "item_gold" and nothing for credits.
    if (pack.GoldsCount > 0) contents.items->push_back("item_gold");
    if (pack.CreditsCount > 0) contents.items->push_back("item_credits");
  }
  // Copied after the additions above, so that the pack's list includes the currency entries.
  pack.Items = *contents.items;
  Append(lists.packs, std::move(pack));
}

// Items are added by the first rule whose tag they have.
struct Rule {
  const char* tag;
  void (*add)(const CatalogItem&, ItemLists&);
};
// The order decides for items with several tags: one tagged both "Weapon" and "Skin" becomes a
// weapon. A new kind needs a row here, a list in ItemLists and an entry in itemInitSettings.
constexpr Rule kRules[] = {{"Weapon", AddWeapon},
                           {"Killsign", Add<&ItemLists::killsigns>},
                           {"Skin", AddSkin},
                           {"Character", Add<&ItemLists::characters>},
                           {"BodyPartItem", AddBodyPart},
                           {"ContainerItem", Add<&ItemLists::consumables>},
                           {"Container", AddContainer},
                           {"Crate", Add<&ItemLists::crates>},
                           {"Boost", AddBoost},
                           {"Pack", AddPack},
                           {"ScoresToLevelUp", Add<&ItemLists::scoresToLevelUp>},
                           {"RangeOfLeague", Add<&ItemLists::leagues>}};

void AddByTag(const CatalogItem& item, ItemLists& lists) {
  const auto rule = std::find_if(std::begin(kRules), std::end(kRules),
                                 [&](const Rule& one) { return item.HasTag(one.tag); });
  // Items without a known tag get no typed record and no warning. GetItemFromCatalog still finds
  // them.
  if (rule != std::end(kRules)) rule->add(item, lists);
}

// Adds the catalogue's characters to the packaged ones.
void AddCharacters(const ItemLists& lists) {
  const auto catalogue = Customization::CharacterData();
  for (const auto& character : lists.characters) {
    if (catalogue) catalogue->Characters.push_back(character);
    // Needs the complete list of body parts, so it runs after the loop over the catalogue and not
    // in a rule. The order of items in the catalogue then doesn't matter.
    Customization::FillCharacterItems(*character, lists.bodyParts);
  }
}

}

void PlayFabStore::GetCatalogData() {
  const auto loaded = [this](const std::vector<CatalogItem>& items) {
    // Must be stored before OnGetCatalogDataSuccess, which reads the member. GetCombinedInfo
    // follows last, so the item settings exist before it starts.
    catalogItems = items;
    Log::Write("PlayFabStore::GetCatalogData " + std::to_string(items.size()));
    OnGetCatalogDataSuccess();
    GetCombinedInfo();
  };
  const auto failed = [this](const BackendError& error) { OnPlayFabCallbackError(error); };
  Backend().Catalog(CatalogName, IfAlive(this, loaded), IfAlive(this, failed));
}

void PlayFabStore::OnGetCatalogDataSuccess() {
  ItemLists lists;
  for (const CatalogItem& item : catalogItems.value_or(std::vector<CatalogItem>())) {
    try {
      // Recognized by its ID and not by a tag, and stored directly in the member. If its data
      // can't be read, AwardBoxes keeps its previous value.
      if (item.ItemId == "AwardBoxes" && !item.HasTag("Weapon")) {
        AwardBoxes = CustomData<std::vector<std::vector<AwardBoxDataItem>>>(item);
      } else {
        AddByTag(item, lists);
      }
    } catch (const std::exception& problem) {  // skips only this item
      Log::Warning("PlayFabStore.OnGetCatalogDataSuccess() " + item.ItemId + ": " + problem.what());
    }
  }
  // Replaces all entries, so nothing from an earlier load remains. The keys aren't always the
  // tags: "ContainerItem" items are under "Consumables". Readers need the exact list type, as in
  // ForgetPack.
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
  // Comes before AddCharacters, which appends to the character data. Without the reset, a second
  // load could add the same characters again.
  Customization::SetCharacterData(nullptr);
  AddCharacters(lists);
}

std::string PlayFabStore::GetUniverseName(const std::vector<std::string>& tags) {
  // The order of the universes decides, not that of the item's tags. If the first universe has tag
  // x and the second has y, an item tagged y, x belongs to the first. Without a match the name is
  // empty.
  for (const Universe& universe : Universes()) {
    for (const std::string& tag : universe.Tags) {
      if (std::ranges::find(tags, tag) != tags.end()) return universe.Name;
    }
  }
  return "";
}

void PlayFabStore::ForgetPack(const std::string& packId) {
  // The cast gives null if the entry is missing or holds another type, so this does nothing before
  // the catalogue is loaded.
  auto* packs = std::any_cast<List<PackInitSettings>>(itemInitSettings.Find("Packs"));
  if (!packs) return;
  const auto pack =
      std::find_if(packs->begin(), packs->end(), [&](const auto& one) { return one->ItemId == packId; });
  // Removes the pack from the typed list alone. It stays in catalogItems, so HasItemInCatalog is
  // still true for it. An unknown ID changes nothing.
  if (pack != packs->end()) packs->erase(pack);
}
