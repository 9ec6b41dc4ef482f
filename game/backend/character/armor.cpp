/*
 * Works out the armour of the current loadout as the sum of its body and legs pieces, and sets the
 * starting and the greatest value from it.
 */
#include "game/backend/character/armor.h"

#include "game/backend/account/playfab_manager.h"
#include "game/backend/character/customization.h"
#include "game/backend/character/upgrades.h"

// The armour starts full; a loadout without any has 0 points out of 1.
void Armor::OnDataLoaded(const std::shared_ptr<PlayerSettingsData>&) {
  const float ratio = GetDefenseRatio();
  // A ratio of 0.6 gives 0.6 out of 1, one of 1.5 gives 1.5 out of 1.5.
  CurrentValue = std::max(ratio, 0.0f);
  maxValue = std::max(ratio, 1.0f);
}

namespace {

// In tournaments a piece has a value of its own, and upgrades don't count.
float DefenseOf(const std::string& pieceId, const CustomizationCharacter::BodyPart& wardrobe,
                const PlayerSettingsData& settings) {
  const auto piece = std::find_if(wardrobe.Items.begin(), wardrobe.Items.end(),
                                  [&](const auto& item) { return item->Uid == pieceId; });
  // A piece that this character's wardrobe doesn't have adds nothing.
  if (piece == wardrobe.Items.end()) return 0;
  if (settings.Tournament.TournamentMode()) return (*piece)->Tournament.Amount;
  const auto state = settings.Items.Get(pieceId);
  // A piece without a state counts with its plain amount.
  return (*piece)->Amount + (state ? UpgradeOf(**piece, *state).Amount : 0);
}

}

float Armor::GetDefenseRatio() {
  const auto loadout = PlayFabManager::Instance()->CurrentLoadout();
  const auto look = loadout ? Customization::DeserializeSet(loadout->CustomizationSet) : std::nullopt;
  const auto character = look ? Customization::CharacterOf(*look) : nullptr;
  // No loadout, an unreadable set and an unknown character all end here, so the loadout can be
  // dereferenced below.
  if (!character) return 0;
  const auto settings = PlayFabManager::Instance()->PlayerSettings();
  return DefenseOf(loadout->ArmorSet.Get("BodyArmor"), character->BodyArmor, *settings) +
         DefenseOf(loadout->ArmorSet.Get("LegsArmor"), character->LegsArmor, *settings);
}
