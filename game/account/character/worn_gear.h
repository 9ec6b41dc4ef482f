// What a loadout contains, and its look, which is sent to other players' games.
#pragma once

#include "services/backend/records/customization_records.h"
#include "services/backend/records/player_settings_data.h"

namespace WornGear {

using Loadout = PlayerSettingsData::LoadoutData;

inline constexpr std::array kArmorSlots{"BodyArmor", "LegsArmor"};

// True if the player has built the item, or if it needs no building. Items on trial don't count.
bool IsOwn(int gun);
bool IsOwn(const std::string& piece);

// The stored state of a piece of armour. Creates it if it doesn't exist.
std::shared_ptr<ItemState> StateOf(PlayerSettingsData& profile, const std::string& piece);

// These only change the look. PutOn uses the skin that the player has chosen for the piece;
// PutOnSkin can use any other.
void PutOn(BaseCustomizationSet& look, const std::string& slot, const std::string& piece);
void PutOnSkin(BaseCustomizationSet& look, const std::string& slot, const std::string& skin);

// Updates the look to the loadout's armour. Returns true if it has changed.
bool MatchLook(Loadout& loadout);

// Replaces an item that the player may no longer use with the one they had before. Returns false if they
// don't own that or their character can't use it.
bool GiveBack(Loadout& loadout, int gun);
bool GiveBack(Loadout& loadout, const std::string& piece);

}
