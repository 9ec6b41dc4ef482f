/*
 * Fills a tile with the name, icon, rarity and upgrade level of what a loadout has in the tile's
 * slot. UpdateWeapon and UpdateArmor look the item up both in the profile and in the data they are
 * given, and leave the tile as it was if either lookup fails. They hand the result to Show, which
 * sets trialTimestamp, and EachFrame reads that to keep a trial's countdown running.
 */
#include "game/menu/equipment/loadout_tile.h"

#include "engine/base/names.h"
#include "engine/base/text.h"
#include "engine/storage/picture.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/backend/account/playfab_manager.h"
#include "game/backend/catalogue/weapon_factory.h"
#include "game/backend/character/customization.h"
#include "game/framework/services/localization.h"
#include "game/framework/services/utility_helper.h"
#include "game/menu/equipment/item_progress.h"
#include "game/menu/equipment/item_widgets.h"

namespace {

std::shared_ptr<PlayerSettingsData> Profile() {
  return PlayFabManager::Instance()->PlayerSettings();
}

// Null without a profile or for an index outside the list. A caller that gets a loadout therefore
// knows that there is a profile and uses Profile() unchecked.
std::shared_ptr<PlayerSettingsData::LoadoutData> LoadoutAt(int index) {
  const auto profile = Profile();
  return profile && index >= 0 && index < std::ssize(profile->Loadouts) ? profile->Loadouts[index] : nullptr;
}

}

void EquipmentLoadoutTile::WhenCreated() {
  rarityView = Owner().GetBelow<RarityView>(true);
}

void EquipmentLoadoutTile::UpdateWeapon(const Guns& data, int curLoadout) {
  const auto loadout = LoadoutAt(curLoadout);
  if (!loadout) return;
  int gunID = loadout->Melee;
  if (type == Type::PrimaryWeapon) {
    gunID = loadout->PrimaryWeaponID;
    // While the loadout names the blade or the grenade as the primary weapon, the last real one
    // stays on the tile. With 12 seen before and the blade 30 named now, the tile still shows 12.
    // If nothing was seen before, lastPrimaryWeaponID is -1 and 30 itself is looked up.
    const bool isInBetween = gunID == loadout->Melee || gunID == loadout->Grenade;
    if (!isInBetween) lastPrimaryWeaponID = gunID;
    if (lastPrimaryWeaponID >= 0) gunID = lastPrimaryWeaponID;
  }
  const auto gun =
      std::find_if(data.begin(), data.end(), [&](const auto& one) { return one->GunID == gunID; });
  const auto state = Profile()->WeaponOf(gunID);
  if (gun == data.end() || !state) return;
  const GunInitSettings& info = **gun;
  Show({info.GunName, info.Rarity, static_cast<int>(info.Upgrade.size())}, *state, state->TrialTimestamp > 0);
  previewIcon->sprite = WeaponFactory::GetPreviewGunSprite(info.PreviewIcon);
}

void EquipmentLoadoutTile::UpdateArmor(const CustomizationSet& data, int curLoadout) {
  const auto loadout = LoadoutAt(curLoadout);
  const auto character = loadout ? Customization::CharacterOf(data) : nullptr;
  if (!character) return;
  // The enumerator's spelling is the key in ArmorSet, so renaming a Type changes which slot is
  // read.
  const std::string armorUid = loadout->ArmorSet.Get(std::string(EnumName(type)));
  const auto state = Profile()->Items.Get(armorUid);
  const auto& pieces = (type == Type::BodyArmor ? character->BodyArmor : character->LegsArmor).Items;
  const auto piece =
      std::find_if(pieces.begin(), pieces.end(), [&](const auto& one) { return one->Uid == armorUid; });
  if (!state || piece == pieces.end()) return;
  const BodyPartItem& info = **piece;
  // An expired trial counts as no trial, so the tile falls back to defaultStatus.
  const bool onTrial = state->TrialTimestamp > 0 && !ItemProgress::IsOver(state->TrialTimestamp);
  Show({info.Name, info.Rarity, static_cast<int>(info.Upgrade.size())}, *state, onTrial);
  if (info.PreviewIcon.empty()) return;
  previewIcon->sprite = Resources::Load<Sprite>("Textures/GUI/Images_Items/" +
                                                kv_UtilityHelper::CheckIconFormat(info.PreviewIcon));
}

// In tournaments nothing is on trial, and upgrades don't count.
void EquipmentLoadoutTile::Show(const Item& item, const BaseItemState& state, bool onTrial) {
  const bool isTournament = Profile()->Tournament.TournamentMode();
  // Zero also stops EachFrame, so no countdown is written during a tournament.
  trialTimestamp = onTrial && !isTournament ? state.TrialTimestamp : 0;
  defaultStatus.statusObject->SetActive(trialTimestamp == 0 && !isTournament && item.levels > 0);
  trialStatus.statusObject->SetActive(trialTimestamp > 0);
  const auto& status = trialTimestamp > 0 ? trialStatus : defaultStatus;
  // A trial shows the item's highest level, otherwise the player's own counts: with 5 levels and
  // an UpgradeLevel of 2, that is 5 on trial and 2 without.
  status.upgradeLevelText->text = ToText(trialTimestamp > 0 ? item.levels : state.UpgradeLevel);
  if (itemName) itemName->text = ToUpper(Localization::GetValue(item.name, {}));
  if (rarityView) rarityView->UpdateView(item.rarity);
}

void EquipmentLoadoutTile::EachFrame() {
  if (trialTimestamp <= 0) return;
  trialStatus.countdownText->text = ItemProgress::TimeLeft(trialTimestamp);
}
