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

void Economy::Index() {
  places_.clear();
  for (std::size_t i = 0; i < items.size(); ++i) places_.emplace(items[i].ItemId, i);
}

const CatalogItem* Economy::Find(std::string_view itemId) const {
  const auto found = places_.find(std::string(itemId));
  return found == places_.end() ? nullptr : &items[found->second];
}
