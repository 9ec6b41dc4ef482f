/*
 * Computes armour points from the loadout's body and leg pieces, and fills an avatar's armour with
 * them on the first data it receives. Pieces are looked up in the wardrobe of the character that
 * the loadout's look shows.
 */
#include "game/account/character/armor.h"

#include "game/account/character/customization.h"
#include "game/account/character/upgrades.h"
#include "game/account/own.h"

// Armour starts full. Without any, an avatar has 0 of 1 points. Set only once per life, so that buying armour
// doesn't restore lost points.
void Armor::OnDataLoaded(const std::shared_ptr<PlayerSettingsData>&) {
  // The flag is set even if the ratio turns out to be 0.
  if (std::exchange(isWorn_, true)) return;
  const float ratio = GetDefenseRatio();
  // A ratio of 0.5 gives 0.5 of 1 points, and 1.5 gives 1.5 of 1.5.
  CurrentValue = std::max(ratio, 0.0f);
  maxValue = std::max(ratio, 1.0f);
}

float Armor::DefenseOf(const BodyPartItem& piece, const ItemState* state) {
  if (Own::IsInTournament()) return piece.Tournament.Amount;
  return piece.Amount + (state ? UpgradeOf(piece, *state).Amount : 0);
}

namespace {

float DefenseOfWorn(const std::string& pieceId, const CustomizationCharacter::BodyPart& wardrobe,
                    const PlayerSettingsData& settings) {
  const auto piece = std::ranges::find(wardrobe.Items, pieceId, &BodyPartItem::Uid);
  // A piece that this character's wardrobe lacks, or an empty slot, adds nothing.
  return piece == wardrobe.Items.end() ? 0 : Armor::DefenseOf(**piece, settings.Items.Get(pieceId).get());
}

}

float Armor::GetDefenseRatio() {
  const auto loadout = Own::Loadout();
  const auto look = loadout ? Customization::DeserializeSet(loadout->CustomizationSet) : std::nullopt;
  const auto character = look ? Customization::CharacterOf(*look) : nullptr;
  if (!character) return 0;
  const auto settings = Own::Profile();
  return DefenseOfWorn(loadout->ArmorSet.Get("BodyArmor"), character->BodyArmor, *settings) +
         DefenseOfWorn(loadout->ArmorSet.Get("LegsArmor"), character->LegsArmor, *settings);
}
