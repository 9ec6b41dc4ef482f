/*
 * Turns entries of the economy's JSON files into catalogue items, one entry at a time. MakeItem
 * takes the members it knows out of its own copy of an entry, so whatever is left at the end
 * becomes the custom data. Names of kinds are turned into numbers in that remainder before it is
 * written as text. ItemShelf collects the results: AddAll passes the entries of a file through
 * Try, which turns an exception into a complaint, so that the other entries still get built.
 */
#include "content/economy/items.h"

#include "engine/base/text.h"

namespace {

// Removes the member as well as returning it, which keeps it out of the custom data. A missing
// member gives null. The value is moved out before the erasure, which destroys the original.
Json Take(Json& members, const char* name) {
  const auto found = members.find(name);
  if (found == members.end()) return {};
  Json value = std::move(*found);
  members.erase(name);
  return value;
}

std::string TakeText(Json& members, const char* name, const std::string& otherwise = {}) {
  const Json text = Take(members, name);
  return text.is_null() ? otherwise : text.get<std::string>();
}

// For example, "Kestrun::Hair::Hair2" has the picture "image_kestrun_hair_hair2".
std::string PictureNameOf(const std::string& id) {
  return id.starts_with("image_") ? id : "image_" + Replace(ToLower(id), "::", "_");
}

// Returns nothing if there are no counts, but an empty object still gives contents. An id is
// repeated as often as its count says: {"MedKit": 3} becomes three entries "MedKit".
std::optional<CatalogItem::Contents> ReadContents(const Json& counts, const Json& currencies) {
  if (counts.is_null()) return {};
  CatalogItem::Contents contents;
  for (const auto& [id, count] : counts.items()) {
    contents.items->insert(contents.items->end(), count.get<std::size_t>(), id);
  }
  if (!currencies.is_null()) currencies.get_to(contents.currencies);
  return contents;
}

template <class Kind>
Kind KindNamed(const std::string& name) {
  if (const auto kind = EnumFrom<Kind>(name)) return *kind;
  throw std::runtime_error("There is no kind \"" + name + "\"");
}

template <class Kind>
void NameToNumber(Json& data, const char* member) {
  if (data.contains(member)) data[member] = KindNamed<Kind>(data[member].get<std::string>());
}

// Returns the id of the item that represents a kind of crate content.
std::string DropItem(CratesSlotTypes type) {
  switch (type) {
    case CratesSlotTypes::MedKit:
      return "MedKit";
    case CratesSlotTypes::Grenade:
      return "Grenade";
    case CratesSlotTypes::ArmorKit:
      return "armor_kits";
    case CratesSlotTypes::WeaponKit:
      return "weapon_kits";
    case CratesSlotTypes::Part:
      return "parts";
    case CratesSlotTypes::Credits:
      return "item_credits";
    case CratesSlotTypes::Golds:
      return "item_gold";
    case CratesSlotTypes::Blueprint:
    case CratesSlotTypes::ArmorBlueprint:
    case CratesSlotTypes::WeaponBlueprint:
      return "blueprints";
    default:
      return {};  // skins have no common item: the crate draws one when it is opened
  }
}

// Converts {"Probability": 70, "Part": 10} to an option with its list of items.
Json CrateOptionOf(const Json& drops) {
  // In the example above, Probability becomes 70 and Items gets one entry with the id "parts" and
  // the count 10.
  CrateOption option;
  for (const auto& [name, count] : drops.items()) {
    if (name == "Probability") {
      option.Probability = count;
      continue;
    }
    const auto type = KindNamed<CratesSlotTypes>(name);
    option.Items.push_back({DropItem(type), {}, type, count});
  }
  return option;
}

void FillCrate(Json& data) {
  NameToNumber<CratesContainerType>(data, "ContainerType");
  // Both lists are changed in place, from names to numbers and options. A crate that lacks either
  // of them throws here.
  for (Json& slot : data.at("SlotTypes")) slot = KindNamed<CratesSlotTypes>(slot.get<std::string>());
  for (Json& option : data.at("Options")) option = CrateOptionOf(option);
}

CatalogItem MakeItem(const std::string& id, Json members) {
  CatalogItem item;
  const auto words = Split(id, "::");
  // "Kestrun::Hair::Hair2" has three words, so its class defaults to "Hair" and it gets the tag
  // "Kestrun". Ids with fewer words get neither.
  const bool namesItsPlace = words.size() > 2;
  item.ItemId = id;
  item.DisplayName = TakeText(members, "DisplayName");
  item.Description = TakeText(members, "Description");
  item.ItemClass = TakeText(members, "ItemClass", namesItsPlace ? words[1] : std::string());
  if (const Json tags = Take(members, "Tags"); !tags.is_null()) tags.get_to(item.Tags);
  if (namesItsPlace) item.Tags.push_back(words[0]);
  if (const Json price = Take(members, "Price"); !price.is_null()) price.get_to(item.VirtualCurrencyPrices);
  if (const Json hours = Take(members, "Hours"); !hours.is_null()) {
    // Hours may be fractions: 0.5 becomes 1800 seconds.
    item.Consumption.emplace().usagePeriod = static_cast<std::uint32_t>(hours.get<double>() * 3600);
  }
  // Taken first because a container and a bundle share this member. The container has priority. An
  // entry with currencies alone becomes a bundle without item ids, for which the empty object
  // below stands in.
  const Json currencies = Take(members, "Currencies");
  item.Container = ReadContents(Take(members, "Container"), currencies);
  if (!item.Container) {
    Json bundle = Take(members, "Bundle");
    if (bundle.is_null() && !currencies.is_null()) bundle = Json::object();
    item.Bundle = ReadContents(bundle, currencies);
  }
  // Only InApps needs these members.
  for (const char* ofItsSale : {"Money", "Banners", "Title"}) Take(members, ofItsSale);
  // The tags must be complete by now, as they decide which names are converted.
  if (item.HasTag("Crate")) FillCrate(members);
  if (item.HasTag("Boost")) NameToNumber<BoostTypes>(members, "BoostType");
  if (members.is_object() && !members.contains("PreviewIcon") && !item.HasTag("BlackMarket")) {
    members["PreviewIcon"] = PictureNameOf(id);
  }
  // Must come last: everything that hasn't been taken by now is written.
  item.CustomData = JsonText(members);
  return item;
}

}

void ItemShelf::Try(const std::string& id, const std::string& file, const std::function<void()>& add) {
  // Noted before the attempt, so the file is also known for an item that fails.
  files[id] = file;
  try {
    add();
  } catch (const std::exception& problem) {
    unreadable.push_back({id, problem.what()});
  }
}

void ItemShelf::Add(const std::string& id, Json members) {
  items.push_back(MakeItem(id, std::move(members)));
}

void ItemShelf::AddAll(const std::string& file) {
  EachItemIn(file,
             [&](const std::string& id, const Json& members) { Try(id, file, [&] { Add(id, members); }); });
}

void EachItemIn(const std::string& file, const UseItem& use) {
  const Json sections = ReadContentFile(file);
  // A file is either an array itself or an object that has the array's counterpart under
  // "Products".
  Within(PlaceOfFile(file), [&] { EachItem(sections.is_array() ? sections : sections.at("Products"), use); });
}

std::string IdOfWeapon(const Json& weapon) {
  // The checks go from the outside in, so an entry of the wrong type gets the general name instead
  // of an exception.
  const bool hasId = weapon.is_object() && weapon.contains("ItemID") && weapon["ItemID"].is_string();
  return hasId ? weapon["ItemID"].get<std::string>() : "a weapon";
}
