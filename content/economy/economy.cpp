#include "content/economy/economy.h"

#include "content/economy/check.h"
#include "content/economy/gear.h"
#include "content/texts.h"
#include "engine/base/names.h"
#include "engine/storage/files.h"
#include "game/ai/morkin_settings.h"

namespace {

// Tables that the game reads by id or tag and shows nowhere.
CatalogItem Table(const std::string& id, const Json& data, std::vector<std::string> tags = {}) {
  CatalogItem item;
  item.ItemId = item.DisplayName = id;
  item.ItemClass = "Table";
  item.Tags = std::move(tags);
  item.CustomData = JsonText(data);
  return item;
}

// The experience that each level needs, from that of the second one.
Json LevelTable(const Json& rule) {
  Json table = Json::object();
  for (int level = 1; level <= rule.at("Levels").get<int>(); ++level) {
    const double steps = std::pow(level - 1, rule.at("Power").get<double>());
    table[std::to_string(level)] = std::llround(rule.at("SecondLevel").get<double>() * steps / 10) * 10;
  }
  return table;
}

Json WaveTable(Json waves) {
  for (Json& wave : waves) {
    for (Json& group : wave.at("Morkins")) {
      const auto type = EnumFrom<MorkinType>(group.at("Type").get<std::string>());
      if (!type) throw std::runtime_error("content/economy/waves.json names an unknown monster");
      group["Type"] = *type;
    }
  }
  return waves;
}

void AddTables(std::vector<CatalogItem>& items) {
  items.push_back(
      Table("ScoresToLevelUp", LevelTable(ReadContentFile("economy/levels")), {"ScoresToLevelUp"}));
  items.push_back(Table("RangeOfLeague", ReadContentFile("economy/leagues"), {"RangeOfLeague"}));
  items.push_back(Table("AwardBoxes", ReadContentFile("economy/award_boxes")));
  items.push_back(Table("MorkinsWaves", WaveTable(ReadContentFile("economy/waves"))));
  items.push_back(Table("MorkinSettings", ReadContentFile("Configs/Morkins")));
}

// Characters for sale carry their id as the name by which looks and templates know them.
void AddCharacters(ItemShelf& shelf) {
  EachItem(ReadContentFile("economy/characters"), [&shelf](const std::string& id, Json character) {
    character["Uid"] = character["Name"] = id;
    shelf.Add(id, std::move(character));
  });
}

// Empty for those that don't fit: their items are unreadable, too.
OrderedMap<int, WeaponMake> MakesOf(const Json& weapons) {
  OrderedMap<int, WeaponMake> makes;
  for (const Json& weapon : weapons) {
    if (weapon.contains("GunID") && weapon["GunID"].is_number())
      makes.Set(weapon["GunID"],
                ReadJson<WeaponMake>(weapon.dump(), "Configs/Weapons").value_or(WeaponMake()));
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
  for (const char* file : {"goods", "boosts", "packs", "crates", "containers"}) {
    shelf.AddAll(ReadContentFile(std::string("economy/") + file));
  }
  const Json products = ReadContentFile("economy/products");
  shelf.AddAll(products.at("Products"));
  AddSkinBanners(shelf, products.at("SkinBanners"), characters);
  AddTables(shelf.items);
  return shelf;
}

}

EconomyRules ReadRules() {
  return ReadContentFile("economy/rules").get<EconomyRules>();
}

EconomyContent ReadEconomy() {
  try {
    EconomyContent content;
    ReadContentFile("Configs/PlayerState").get_to(content.newPlayer);
    ReadContentFile("Configs/Bots").get_to(content.bots);
    ReadContentFile("Configs/Customize/Character").get_to(content.characters);
    const Json weapons = ReadContentFile("Configs/Weapons");
    content.weapons = MakesOf(weapons);
    ItemShelf shelf = MakeCatalogue(weapons, content.characters);
    content.backend.items = std::move(shelf.items);
    content.unreadable = std::move(shelf.unreadable);
    content.backend.rules = ReadRules();
    ReadContentFile("economy/tournaments").get_to(content.tournaments);
    content.texts = ReadTextKeys();
    content.backend.Index();
    return content;
  } catch (const Json::exception& problem) {
    throw std::runtime_error(std::string("The economy's files don't fit: ") + problem.what());
  }
}

EconomyContent LoadEconomy() {
  EconomyContent content = ReadEconomy();
  const auto complaints = CheckEconomy(content);
  for (const Complaint& complaint : complaints) Log::Warning("Economy: " + complaint.Line());
  LeaveOut(complaints, content.backend);
  std::string missing;
  for (const std::string& id : MissingItems(content.backend)) missing += "\n  " + id;
  if (!missing.empty()) throw std::runtime_error("The economy lacks items that the game needs:" + missing);
  return content;
}

void LeaveOut(const std::vector<Complaint>& complaints, Economy& economy) {
  std::set<std::string> out;
  for (const Complaint& complaint : complaints) out.insert(complaint.itemId);
  std::erase_if(economy.items, [&out](const CatalogItem& item) { return out.contains(item.ItemId); });
  economy.Index();
  for (CatalogItem& item : economy.items) {
    for (auto* contents : {&item.Container, &item.Bundle}) {
      if (*contents) std::erase_if(*(*contents)->items, [&](const auto& id) { return !economy.Find(id); });
    }
  }
}
