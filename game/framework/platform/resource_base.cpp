/*
 * Keeps a list of name hashes beside each icon list, in the same order, so a position found in one
 * is valid in the other. Call CreateHash again whenever the icons change.
 */
#include "game/framework/platform/resource_base.h"

int ResourceBase::HashOf(std::string_view name) {
  // This is 32-bit FNV-1a. It needs an unsigned type, whose overflow wraps around.
  std::uint32_t hash = 2166136261u;
  for (const char c : name) hash = (hash ^ static_cast<unsigned char>(c)) * 16777619u;
  return static_cast<int>(hash);
}

void ResourceBase::CreateHash() {
  const auto hashes = [](const Icons& icons) {
    std::vector<int> all;
    for (const auto& icon : icons) all.push_back(HashOf(icon->Name()));
    return all;
  };
  CharacterIconHash = hashes(CharacterIcon);
  ItemsIconHash = hashes(ItemsIcon);
}

std::shared_ptr<Sprite> ResourceBase::Find(const Icons& icons, const std::vector<int>& hashes,
                                           int hash) const {
  const auto found = std::find(hashes.begin(), hashes.end(), hash);
  // If two icons share a hash, the first one wins.
  return found == hashes.end() ? Empty : icons[found - hashes.begin()];
}
