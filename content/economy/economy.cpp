#include "content/economy/economy.h"

#include "content/economy/check.h"
#include "content/economy/gear.h"
#include "content/models/model_book.h"
#include "content/texts.h"
#include "engine/storage/resources.h"
#include "game/account/catalogue/morkin_settings.h"
#include "game/account/catalogue/universes.h"
#include "services/deployment.h"

namespace {

constexpr int kMostLevels = 1000;
constexpr const char *kWeapons = "Configs/Weapons", *kCharacters = "Configs/Customize/Character";

// Adds a table that the game finds by its id or tag. Tables aren't shown to players.
void AddTable(ItemShelf& shelf, const std::string& id, const std::string& file, const Json& data,
              std::vector<std::string> tags = {}) {
  CatalogItem item;
  item.ItemId = item.DisplayName = id;
  item.ItemClass = "Table";
  item.Tags = std::move(tags);
  item.CustomData = JsonText(data);
  shelf.items.push_back(std::move(item));
  shelf.files[id] = file;
}

struct Skinned {  // reads only the skins of a weapon, whose other data may be invalid
  std::vector<std::string> Skins;
  FIELDS(Skinned, Skins)
};

// How much experience the levels need: calculated from the experience for the second level.
struct LevelRule {
  int Levels = 0;
  double SecondLevel = 0, Power = 0;
  FIELDS(LevelRule, Levels, SecondLevel, Power)
};
Json LevelTable(const LevelRule& rule) {
  Json table = Json::object();
  for (int level = 1; level <= std::min(rule.Levels, kMostLevels); ++level)
    table[std::to_string(level)] = std::llround(rule.SecondLevel * std::pow(level - 1, rule.Power) / 10) * 10;
  return table;
}

void AddTables(ItemShelf& shelf) {
  const auto rule = ReadContentFile<LevelRule>("economy/levels");
  AddTable(shelf, "ScoresToLevelUp", "economy/levels", LevelTable(rule), {"ScoresToLevelUp"});
  AddTable(shelf, "RangeOfLeague", "economy/leagues", ReadContentFile("economy/leagues"), {"RangeOfLeague"});
  AddTable(shelf, "AwardBoxes", "economy/award_boxes", ReadContentFile("economy/award_boxes"));
  AddTable(shelf, "MorkinSettings", "Configs/Morkins", ReadContentFile("Configs/Morkins"));
  AddTable(shelf, "MorkinsWaves", "economy/waves",
           ReadContentFile<std::vector<MorkinsWaveData>>("economy/waves"));
}

// Adds the characters for sale. Each uses its id as its name, too, because looks and templates refer to
// characters by name.
void AddCharacters(ItemShelf& shelf) {
  const std::string file = "economy/characters";
  EachItemIn(file, [&](const std::string& id, Json character) {
    character["Uid"] = character["Name"] = id;
    shelf.Try(id, file, [&] { shelf.Add(id, std::move(character)); });
  });
}

// Returns an empty entry for invalid weapons. Their items already have complaints.
OrderedMap<int, WeaponMake> MakesOf(const Json& weapons) {
  OrderedMap<int, WeaponMake> makes;
  for (const Json& weapon : weapons) {
    if (weapon.is_object() && weapon.contains("GunID") && weapon["GunID"].is_number_integer())
      makes.Set(weapon["GunID"], ReadJson<WeaponMake>(weapon.dump(), kWeapons).value_or(WeaponMake()));
  }
  return makes;
}

std::set<std::string> ReadTextKeys() {
  const Json texts = ReadTexts();
  std::set<std::string> keys;
  for (const auto& [key, text] : texts.at("localization").at("English").at("localizeItems").items())
    keys.insert(key);
  return keys;
}

ItemShelf MakeCatalogue(const Json& weapons, const CustomizationCharacterData& characters) {
  ItemShelf shelf;
  AddGear(shelf, weapons);
  AddCharacters(shelf);
  for (const char* file : {"goods", "boosts", "packs", "crates", "containers", "products"})
    shelf.AddAll(std::string("economy/") + file);
  AddSkinBanners(shelf, ReadContentFile<StoreFile>("economy/products").SkinBanners, characters);
  AddTables(shelf);
  for (const auto& character : characters.Characters) shelf.files[character->Uid] = kCharacters;
  return shelf;
}

// Checks the files that the game reads later, when it could only log a mistake and continue without them.
void CheckOwnFiles() {
  ModelBook::Shared();  // first, because without the model book every weapon would get a complaint
  ReadContentFile<Deployment>("Configs/Services");
  ReadContentFile<std::vector<std::string>>("Configs/ForbiddenWords");
  ReadContentFile<std::vector<std::string>>("Configs/KillSignColors");
  const std::string universes = "Configs/Universes";
  for (const Universe& universe : ReadContentFile<std::vector<Universe>>(universes)) {
    if (universe.Name.empty() || universe.Tags.empty())
      throw std::runtime_error(PlaceOfFile(universes) + ": " + universe.Name + " needs a Name and Tags");
  }
}

// Removes pieces that no longer exist from a character's lists. The lists of weapons stay as they are,
// because banners refer to weapons by position.
void LeaveOutGone(CustomizationCharacter& character, const Economy& economy) {
  for (auto* part : {&character.Hair, &character.Beard, &character.BodyArmor, &character.LegsArmor,
                     &character.Accessories})
    std::erase_if(part->Items, [&](const auto& piece) { return !economy.Find(piece->Uid); });
}

void LeaveOut(const std::vector<Complaint>& complaints, EconomyContent& content) {
  LeaveOut(complaints, content.backend);
  for (const auto& character : content.characters.Characters) LeaveOutGone(*character, content.backend);
  for (CatalogItem& item : content.backend.items) {
    if (!item.HasTag("Character")) continue;
    auto character = CustomData<CustomizationCharacter>(item);
    LeaveOutGone(character, content.backend);
    item.CustomData = JsonText(character);
  }
}

// The game reads the files of weapons and characters directly. This replaces them with versions that lack the
// removed items.
void PublishWhatIsLeft(const EconomyContent& content) {
  Json weapons = Json::array();
  for (const Json& weapon : ReadContentFile(kWeapons)) {
    if (content.backend.Find(IdOfWeapon(weapon))) weapons.push_back(weapon);
  }
  Resources::Add(kWeapons, std::make_shared<TextResource>(JsonText(weapons)));
  Resources::Add(kCharacters, std::make_shared<TextResource>(JsonText(content.characters)));
}

}

EconomyRules ReadRules() {
  return ReadContentFile<EconomyRules>("economy/rules");
}

EconomyContent ReadEconomy() {
  try {
    EconomyContent content;
    content.newPlayer = ReadContentFile<PlayerSettingsData>("Configs/PlayerState");
    content.bots = ReadContentFile<BotSettingsData>("Configs/Bots");
    content.characters = ReadContentFile<CustomizationCharacterData>(kCharacters);
    const Json weapons = ReadContentFile(kWeapons);
    content.weapons = MakesOf(weapons);
    ItemShelf shelf = MakeCatalogue(weapons, content.characters);
    content.backend.items = std::move(shelf.items);
    content.unreadable = std::move(shelf.unreadable);
    content.files = std::move(shelf.files);
    content.backend.rules = ReadRules();
    content.tournaments = ReadContentFile<TournamentTable>("economy/tournaments");
    content.texts = ReadTextKeys();
    content.backend.Index();
    return content;
  } catch (const Json::exception& problem) {
    throw std::runtime_error(std::string("The economy's files have invalid data: ") + problem.what());
  }
}

EconomyContent LoadEconomy() {
  CheckOwnFiles();
  EconomyContent content = ReadEconomy();
  const auto lineOf = [&content](const Complaint& complaint) {
    const auto file = content.files.find(complaint.itemId);
    if (file != content.files.end()) return PlaceOfFile(file->second) + ": " + complaint.Line();
    const bool isFile = Resources::Has(complaint.itemId);
    return isFile ? PlaceOfFile(complaint.itemId) + ": " + complaint.text : complaint.Line();
  };
  const auto leaveOut = [&](const std::vector<Complaint>& complaints) {
    for (const Complaint& complaint : complaints) Log::Warning("Economy: " + lineOf(complaint));
    LeaveOut(complaints, content);
  };
  // Remove these first. Otherwise, all items that contain them would get complaints, too.
  const bool isReadable = content.unreadable.empty();
  if (!isReadable) leaveOut(std::exchange(content.unreadable, {}));
  std::vector<Complaint> complaints = CheckEconomy(content);
  if (!isReadable || !complaints.empty()) {
    leaveOut(complaints);
    PublishWhatIsLeft(content);
    complaints = CheckEconomy(content);
  }
  for (const std::string& id : MissingItems(content.backend)) complaints.push_back({id, "is missing", true});
  std::string missing;
  for (const Complaint& complaint : complaints) {
    if (complaint.isGrave) missing += "\n  " + lineOf(complaint);
  }
  if (!missing.empty()) throw std::runtime_error("The economy lacks what the game needs:" + missing);
  return content;
}

void LeaveOut(const std::vector<Complaint>& complaints, Economy& economy) {
  std::set<std::string> out;
  for (const Complaint& complaint : complaints) {
    out.insert(complaint.itemId);
    const CatalogItem* item = economy.Find(complaint.itemId);
    if (!item || item->ItemClass != "Weapon") continue;
    for (const std::string& skin : CustomData<Skinned>(*item).Skins) out.insert(skin);
  }
  for (CatalogItem& item : economy.items) {
    for (auto* contents : {&item.Container, &item.Bundle}) {
      if (!*contents) continue;
      const auto gone =
          std::erase_if(*(*contents)->items, [&out](const std::string& id) { return out.contains(id); });
      // A pack that has become empty mustn't be sold.
      if (gone > 0 && (*contents)->items->empty()) out.insert(item.ItemId);
    }
  }
  std::erase_if(economy.items, [&out](const CatalogItem& item) { return out.contains(item.ItemId); });
  economy.Index();
}
