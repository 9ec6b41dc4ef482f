// What a loadout holds and wears, and its look, which other players' games receive.
#pragma once

#include "services/backend/records/customization_records.h"
#include "services/backend/records/player_settings_data.h"

namespace WornGear {

using Loadout = PlayerSettingsData::LoadoutData;

inline constexpr std::array kArmorSlots{"BodyArmor", "LegsArmor"};

// Built, or there is nothing to build. What is only on trial isn't his.
bool IsOwn(int gun);
bool IsOwn(const std::string& piece);

// On a look alone: a piece in the skin that the player has given it, or any other skin.
void PutOn(BaseCustomizationSet& look, const std::string& slot, const std::string& piece);
void PutOnSkin(BaseCustomizationSet& look, const std::string& slot, const std::string& skin);

// The look wears the loadout's armour from now on. True when it wore anything else.
bool MatchLook(Loadout& loadout);

// In place of what the player may no longer use: what he had before. False when that isn't his own, or
// nothing for his character.
bool GiveBack(Loadout& loadout, int gun);
bool GiveBack(Loadout& loadout, const std::string& piece);

}
