#include "services/backend/records.h"

#include "services/backend/economy.h"

std::string BackendError::Text() const {
  std::string text = message;
  for (const auto& [field, problems] : details) {
    for (const std::string& problem : problems) text += "\n" + field + ": " + problem;
  }
  return text;
}

int AsInt(const ScriptResult& result) {
  if (const auto* number = std::get_if<double>(&result)) {
    return static_cast<int>(std::clamp<double>(*number, INT_MIN, INT_MAX));
  }
  if (const auto* flag = std::get_if<bool>(&result)) return *flag ? 1 : 0;
  return 0;
}

namespace {

struct Gun {  // of a weapon's own data
  int GunID = -1;
  FIELDS(Gun, GunID)
};

}

void Economy::Index() {
  places_.clear();
  guns_.clear();
  for (std::size_t i = 0; i < items.size(); ++i) {
    places_.emplace(items[i].ItemId, i);
    const auto& tags = items[i].Tags;
    if (std::find(tags.begin(), tags.end(), "Weapon") == tags.end()) continue;
    if (const auto gun = ReadJson<Gun>(items[i].CustomData, items[i].ItemId)) guns_.emplace(gun->GunID, i);
  }
}

const CatalogItem* Economy::FindGun(int gunId) const {
  const auto found = guns_.find(gunId);
  return found == guns_.end() ? nullptr : &items[found->second];
}

const CatalogItem* Economy::Find(std::string_view itemId) const {
  const auto found = places_.find(std::string(itemId));
  return found == places_.end() ? nullptr : &items[found->second];
}
