#include "game/backend/character/armor.h"

#include "game/backend/account/playfab_manager.h"
#include "game/backend/character/customization.h"

void Armor::WhenEnabled() {
  if (playerSettingsStorage) playerSettingsStorage->OnDataLoaded.Add(this, &Armor::OnDataLoaded);
}

void Armor::WhenDisabled() {
  if (playerSettingsStorage) playerSettingsStorage->OnDataLoaded.Remove(this, &Armor::OnDataLoaded);
}

// The armour starts full; a loadout without any has 0 points out of 1.
void Armor::OnDataLoaded(const std::shared_ptr<PlayerSettingsData>&) {
  const float ratio = GetDefenseRatio();
  CurrentValue = std::max(ratio, 0.0f);
  maxValue = std::max(ratio, 1.0f);
}

namespace {

const PlayerSettingsData::LoadoutData* CurrentLoadout(const PlayerSettingsData& settings) {
  const auto index = static_cast<std::size_t>(settings.CurrentLoadout);
  return index < settings.Loadouts.size() ? settings.Loadouts[index].get() : nullptr;
}

// A piece on trial counts at its highest level.
float UpgradeOf(const BodyPartItem& piece, const ItemState& state) {
  const auto levels = static_cast<int>(piece.Upgrade.size());
  const int level = state.TrialTimestamp != 0 ? levels : state.UpgradeLevel;
  return level >= 1 && level <= levels ? piece.Upgrade[static_cast<std::size_t>(level - 1)].Amount : 0;
}

}

float Armor::GetDefenseRatio() {
  const auto settings = PlayFabManager::Instance()->PlayerSettings();
  const auto* loadout = settings ? CurrentLoadout(*settings) : nullptr;
  const auto look = loadout ? Customization::DeserializeSet(loadout->CustomizationSet) : std::nullopt;
  const auto character = look ? Customization::CharacterOf(*look) : nullptr;
  if (!character) return 0;
  return GetValue("BodyArmor", character->BodyArmor) + GetValue("LegsArmor", character->LegsArmor);
}

float Armor::GetValue(const std::string& slot, const CustomizationCharacter::BodyPart& part) {
  const auto settings = PlayFabManager::Instance()->PlayerSettings();
  const std::string pieceId = CurrentLoadout(*settings)->ArmorSet.Get(slot);
  const auto piece = std::find_if(part.Items.begin(), part.Items.end(),
                                  [&](const auto& item) { return item->Uid == pieceId; });
  if (piece == part.Items.end()) return 0;
  if (settings->Tournament.TournamentMode()) return (*piece)->Tournament.Amount;
  const auto* state = settings->Items.Find(pieceId);
  return (*piece)->Amount + (state && *state ? UpgradeOf(**piece, **state) : 0);
}
