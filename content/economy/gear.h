// Weapons, armour, looks and the skins that fit them: the large and regular part of the catalogue.
#pragma once

#include "content/economy/items.h"

// Weapons with their upgrade levels, the pieces of armour, hair, beards and accessories, and all skins.
void AddGear(ItemShelf& shelf, const Json& weapons);

// The skins sold by banners. "RF2" is the second primary weapon of the character that "RF" stands for.
void AddSkinBanners(ItemShelf& shelf, const StoreFile::Banners& banners,
                    const CustomizationCharacterData& characters);
