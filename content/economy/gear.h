// Builds the largest part of the catalogue: weapons, armour, looks, and the skins for them.
#pragma once

#include "content/economy/items.h"

// Adds weapons and armour with their upgrade levels, hair, beards and accessories, and all skins.
void AddGear(ItemShelf& shelf, const Json& weapons);

// Adds the skins sold through banners. A banner's name refers to a weapon by position: "RF2" is the second
// primary weapon of the character that is abbreviated "RF".
void AddSkinBanners(ItemShelf& shelf, const StoreFile::Banners& banners,
                    const CustomizationCharacterData& characters);
