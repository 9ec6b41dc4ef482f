// Finds icons by the hashes of their names.
#pragma once

#include "engine/storage/picture.h"

class ResourceBase : public Resource {
 public:
  using Icons = std::vector<std::shared_ptr<Sprite>>;
  std::shared_ptr<Sprite> Empty;  // returned if there is no such icon
  Icons CharacterIcon, ItemsIcon;

  static int HashOf(std::string_view name);
  void CreateHash();  // call this before the first search
  std::shared_ptr<Sprite> GetCharacterIcon(int hash) const {
    return Find(CharacterIcon, CharacterIconHash, hash);
  }
  std::shared_ptr<Sprite> GetItemsIcon(int hash) const { return Find(ItemsIcon, ItemsIconHash, hash); }

 private:
  std::shared_ptr<Sprite> Find(const Icons& icons, const std::vector<int>& hashes, int hash) const;
  std::vector<int> CharacterIconHash, ItemsIconHash;
};
