/*
 * Turns the short records of weapons, armour and looks into full catalogue items by working out
 * their upgrade levels, skins and meshes. AddGear reads the upgrade table and the skin patterns
 * first, then goes through weapons, armour and looks. Weapons and armour share one Skins object:
 * each item gets back only the ids of its skins, while the skins themselves collect in that object
 * and reach the shelf at the end. AddSkinBanners looks up finished skins on the shelf, so it must
 * run after AddGear.
 */
#include "content/economy/gear.h"

#include "engine/base/text.h"
#include "game/account/catalogue/universes.h"

namespace {

// Returns the word that stands for a universe in tags and ids.
std::string UniverseWord(const std::string& universe) {
  const auto found = std::ranges::find(Universes(), universe, &Universe::Name);
  // The first tag counts, so reordering a universe's tags changes the ids of its skins. An unknown
  // universe gives an empty word.
  return found == Universes().end() ? std::string() : found->Tags.front();
}

// Calculates the upgrades of an item. Each level lists its total gain over the base values in percent. Rare
// items cost more. `record` shows which values are integers.
Json UpgradesOf(const Json& item, const Json& levels, const Json& record) {
  Json upgrades = Json::array();
  for (Json level : levels) {
    // This must be a copy, because the next line erases the original from the level.
    const Json gains = level.at("Percent");
    level.erase("Percent");
    for (const auto& [stat, percent] : gains.items()) {
      const double base = item.value(stat, 0.0), gain = base * percent.get<double>() / 100;
      // An item without this stat has nothing to raise, so the level gets no gain for it.
      if (base <= 0) continue;
      // A base of 45 with 10 percent gains 4.5, which an integer stat stores as 5. A base of 0.5
      // with 7 percent gains 0.035, which a float stat keeps to three decimals.
      level[stat] =
          record.at(stat).is_number_float() ? Json(std::round(gain * 1000) / 1000) : Json(std::lround(gain));
    }
    // With Rarity 0 the price stays as in the table; with Rarity 2, a price of 200 becomes 600.
    // The other costs don't depend on Rarity.
    level["UpgradeNowPrice"] = level.at("UpgradeNowPrice").get<int>() * (1 + item.value("Rarity", 0));
    upgrades.push_back(std::move(level));
  }
  return upgrades;
}

// A level in the table of upgrades: its costs, and its gains in percent.
struct GunLevel : GunUpgradeSettings {
  OrderedMap<std::string, double> Percent;
  FIELDS_AFTER(GunUpgradeSettings, GunLevel, Percent)
};
struct ArmourLevel : BodyPartItem::BodyPartItemUpgrade {
  OrderedMap<std::string, double> Percent;
  FIELDS_AFTER(BodyPartItem::BodyPartItemUpgrade, ArmourLevel, Percent)
};
struct LevelTables {
  std::vector<GunLevel> Weapons;
  std::vector<ArmourLevel> Armour;
  FIELDS(LevelTables, Weapons, Armour)
};

template <class Level>
void CheckGains(const std::vector<Level>& levels) {
  // Throws if the table is empty. The first level serves as the list of field names, so at() below
  // throws for a stat that the record lacks.
  const Json known = levels.at(0);
  for (const Level& level : levels) {
    for (const auto& [stat, percent] : level.Percent) known.at(stat);
  }
}

// All weapons and armour depend on this table, so a mistake in it stops the game instead of removing one
// item.
Json ReadUpgrades() {
  const std::string path = "economy/upgrades";
  // The typed version is only for checking. The caller gets the plain JSON, which UpgradesOf
  // copies and edits level by level.
  const auto tables = ReadContentFile<LevelTables>(path);
  Within(PlaceOfFile(path), [&] { CheckGains(tables.Weapons), CheckGains(tables.Armour); });
  return ReadContentFile(path);
}

// Creates the skins of an item: one for each pattern that is meant for the item's group.
class Skins {
 public:
  Skins() : file_(ReadContentFile("economy/skins")) {
    // Checks the patterns once here, so that a mistake is reported with its place instead of
    // surfacing in each item that uses them.
    Within(PlaceOfFile("economy/skins"), [this] {
      file_.at("Description").get<std::string>();
      for (const auto& [name, pattern] : file_.at("Patterns").items())
        Within(name, [&pattern = pattern] { return pattern.at("For").get<std::vector<std::string>>(); });
    });
  }

  // Returns the ids for the item's own list and also remembers the skins for AddTo. A pattern fits
  // if its "For" names at least one of the groups.
  Json For(const std::string& idStart, const std::vector<std::string>& groups) {
    Json ids = Json::array();
    for (const auto& [name, pattern] : file_.at("Patterns").items()) {
      const Json& takes = pattern.at("For");
      const bool fits = std::any_of(groups.begin(), groups.end(), [&takes](const std::string& group) {
        return std::find(takes.begin(), takes.end(), group) != takes.end();
      });
      if (!fits) continue;
      ids.push_back(idStart + name);
      // Each skin gets its own copy of the pattern, which AddTo can then change without affecting
      // other items.
      made_.emplace_back(ids.back(), pattern);
    }
    return ids;
  }

  // Call this once, after the last call of For, because it moves the remembered skins out.
  void AddTo(ItemShelf& shelf) {
    for (auto& [id, skin] : made_) {
      skin.erase("For");
      skin["Description"] = file_.at("Description");
      skin["ItemClass"] = "Skin";
      skin["Tags"] = {"Skin"};
      if (!skin.contains("Version")) skin["Version"] = "1.0";
      shelf.Try(id, "economy/skins", [&, &id = id, &skin = skin] { shelf.Add(id, std::move(skin)); });
    }
  }

 private:
  Json file_;
  std::vector<std::pair<std::string, Json>> made_;
};

void AddWeapon(ItemShelf& shelf, Json weapon, const Json& levels, Skins& skins) {
  const std::string id = weapon.at("ItemID"), universe = UniverseWord(weapon.at("UniverseName"));
  const std::string gun = "GunID" + std::to_string(weapon.at("GunID").get<int>());
  const bool isLauncher = weapon.at("Type") == "Launcher";
  weapon["DisplayName"] = weapon.at("GunName");
  if (weapon.contains("VirtualCurrencyPrices")) weapon["Price"] = weapon["VirtualCurrencyPrices"];
  // Must come after the reads above, which still need most of these fields. MakesOf takes Type and
  // Template from the original weapons, not from this copy.
  for (const char* name : {"Template", "ItemID", "GunName", "UniverseName", "VirtualCurrencyPrices", "Type"})
    weapon.erase(name);
  weapon["ItemClass"] = "Weapon";
  weapon["Tags"] = {"Weapon", universe};
  if (weapon.value("Visible", true)) {
    // A pattern can be meant for a whole universe or for a single weapon, such as "GunID7".
    weapon["Skins"] = skins.For(universe + "::WeaponSkin::" + gun + "::", {universe, gun});
    weapon["Upgrade"] = UpgradesOf(weapon, levels, GunUpgradeSettings());
    if (isLauncher) {  // upgrades don't make projectiles fly farther
      for (Json& level : weapon["Upgrade"]) level.erase("EffectiveRange");
    }
  }
  shelf.Add(id, std::move(weapon));
}

// The children of the character's model on which pieces are worn.
struct WornOn {
  std::string slot, child, part;  // part: the end of the mesh's name, if it is only a part of the piece
  bool isLocal = false;           // what players see of themselves
};
// One piece can fill several children: body armour has separate sleeves, and hair is split in two
// so that AddLook can empty the crown alone.
const std::vector<WornOn> kChildren{{"BodyArmor", "chest", ""},     {"BodyArmor", "sleeves", "Sleeves", true},
                                    {"LegsArmor", "legs", ""},      {"Hair", "hair", "BelowCrown"},
                                    {"Hair", "haircrown", "Crown"}, {"Beard", "beard", ""},
                                    {"Accessory", "accessory", ""}};

// Says what a piece puts on the character's model. Mesh and material have the same name as the piece. Pieces
// called "No…" leave the child empty.
Json Dress(const std::vector<std::string>& idWords) {
  // An id has the form universe::slot::name; at() throws if a word is missing. Hair called "Short"
  // gets the meshes ShortBelowCrown and ShortCrown, but one material for both.
  const std::string &universe = idWords.at(0), &name = idWords.at(2);
  Json objects = Json::object();
  for (const auto& [slot, child, part, isLocal] : kChildren) {
    if (slot != idWords.at(1)) continue;
    Json& object = objects[child] = {{"IsLocal", isLocal}};
    if (name.starts_with("No")) continue;
    object["Mesh"] = universe + "/" + slot + "/" + name + part;
    object["Materials"] = {universe + "/m_Customization_Set_" + slot + "_" + name};
  }
  return objects;
}

void AddArmour(ItemShelf& shelf, const std::string& id, Json piece, const Json& levels, Skins& skins) {
  const auto words = Split(id, "::");
  piece["Objects"] = Dress(words);
  // Without its own tournament data, a piece has the same Amount there as elsewhere.
  if (!piece.contains("Tournament")) piece["Tournament"] = {{"Amount", piece.at("Amount")}};
  if (piece.value("Visible", true)) {
    // Every slot other than BodyArmor counts as legs here.
    const std::string skinSlot = words.at(1) == "BodyArmor" ? "BodySkin" : "LegsSkin";
    piece["Skins"] = skins.For(words.at(0) + "::" + skinSlot + "::" + words.at(2) + "::", {"Armour"});
    piece["Upgrade"] = UpgradesOf(piece, levels, BodyPartItem::BodyPartItemUpgrade());
  }
  shelf.Add(id, std::move(piece));
}

void AddLook(ItemShelf& shelf, const std::string& id, Json look) {
  const auto words = Split(id, "::");
  // Shorter ids name no slot and piece to derive meshes from, so such looks keep the Objects from
  // their file.
  if (words.size() > 2) look["Objects"] = Dress(words);
  // Overrides only the crown, so this look doesn't affect the hair below it.
  if (look.value("HidesHair", false)) look["Objects"]["haircrown"] = Json::object();
  look.erase("HidesHair");
  shelf.Add(id, std::move(look));
}

}

void AddGear(ItemShelf& shelf, const Json& weapons) {
  // This and the skin patterns are read outside Try, because an error in them concerns all gear
  // rather than one item.
  const Json upgrades = ReadUpgrades();
  Skins skins;
  for (const Json& weapon : weapons)
    shelf.Try(IdOfWeapon(weapon), "Configs/Weapons",
              [&] { AddWeapon(shelf, weapon, upgrades.at("Weapons"), skins); });
  EachItemIn("economy/armour", [&](const std::string& id, const Json& piece) {
    shelf.Try(id, "economy/armour", [&] { AddArmour(shelf, id, piece, upgrades.at("Armour"), skins); });
  });
  EachItemIn("economy/looks", [&](const std::string& id, const Json& look) {
    shelf.Try(id, "economy/looks", [&] { AddLook(shelf, id, look); });
  });
  skins.AddTo(shelf);
}

void AddSkinBanners(ItemShelf& shelf, const StoreFile::Banners& banners,
                    const CustomizationCharacterData& characters) {
  const auto skinAt = [&](const std::string& placement, const std::string& pattern) {
    // A placement is a key from banners.Characters followed by a position in that character's list
    // of primary weapons.
    const auto digits = placement.find_first_of("0123456789");
    const std::string uid = banners.Characters.Get(placement.substr(0, digits));
    const auto character = std::ranges::find(characters.Characters, uid, &CustomizationCharacter::Uid);
    if (character == characters.Characters.end()) throw std::runtime_error("There is no " + uid);
    // Positions start at 1, so 3 means index 2. A 0 or an unreadable number becomes -1, which
    // turns into a huge index that at() rejects.
    const auto index = static_cast<std::size_t>(ToInt(placement.substr(digits)).value_or(0) - 1);
    const int gunId = (*character)->PrimaryWeapon.Items.at(index).GunID;
    // Must match the ids that AddWeapon builds. The universe is the character's, so the weapon has
    // to belong to the same one.
    return UniverseWord((*character)->UniverseName) + "::WeaponSkin::GunID" + std::to_string(gunId) +
           "::" + pattern;
  };
  for (const auto& [placement, products] : banners.Skins) {
    for (const auto& [product, pattern] : products) {
      const std::string id = banners.Prefix + product;
      shelf.Try(id, "economy/products", [&, &placement = placement, &pattern = pattern] {
        const std::string skinId = skinAt(placement, pattern);
        const auto skin = std::ranges::find(shelf.items, skinId, &CatalogItem::ItemId);
        if (skin == shelf.items.end()) throw std::runtime_error("There is no skin " + skinId);
        Json offer = Json::parse(skin->CustomData);
        // Add may move the shelf's items in memory, so don't use the iterator to the skin after
        // this call.
        shelf.Add(id, {{"DisplayName", skin->DisplayName},
                       {"Description", skin->Description},
                       {"ItemClass", "Product"},
                       {"PreviewIcon", offer.at("PreviewIcon")},
                       {"Bundle", {{skinId, 1}}}});
      });
    }
  }
}
