#include "game/menu/equipment/armor_page.h"

#include "engine/base/names.h"
#include "game/account/analytics/analytics_manager.h"
#include "game/account/character/customization.h"
#include "game/account/own.h"
#include "game/menu/equipment/tried_loadout.h"
#include "game/menu/parts/preview_switcher.h"
#include "game/widgets/character_view.h"

void EquipmentArmorController::_OnEnable() {
  AnalyticsManager::Instance()->TrackArmorItemMenu();
  ::Customization::OnSkinPreviewChanged.Hear(this, &EquipmentArmorController::OnSkinPreviewChanged);
  ::Customization::OnSkinChanged.Hear(this, &EquipmentArmorController::OnSkinChanged);
  Customization->playerSettingsStorage->OnDataLoaded.Hear(this, &EquipmentArmorController::TryOn);
  notices->SetActive(false);
  Customization->networkModelContainer->Parent()->SetActive(true);
  auto* switcher = Owner().Root().Get<PreviewCharacterPositionSwitcher>();
  if (switcher && switcher->Switch(previewContainerName))
    characterSwipeForRotation->SetCharacter(switcher->character.Get());
  EquipmentListController::_OnEnable();
}

// Doesn't reset the character's look: the equipment's main page does that.
void EquipmentArmorController::_OnDisable() {
  if (notices) notices->SetActive(true);
  if (const auto& body = Customization->networkModelContainer) body->Parent()->SetActive(false);
}

auto EquipmentArmorController::ItemsOf(const CustomizationCharacter& character) const
    -> std::vector<ItemPtr> {
  return (type == Type::BodyArmor ? character.BodyArmor : character.LegsArmor).Items;
}

auto EquipmentArmorController::InUse() const -> ItemPtr {
  const auto loadout = Own::Loadout();
  return loadout ? FindItem<BodyPartItem>(loadout->ArmorSet.Get(Slot())) : nullptr;
}

// --- the character wears the selected piece ---

void EquipmentArmorController::Preview(const Tile& tile) {
  triedCharacter = tile.CharacterUid();
  triedSkin.reset();
  TryOn();
}

void EquipmentArmorController::OnSkinPreviewChanged(const std::string& skinUid) {
  triedSkin = skinUid;
  TryOn();
}

// Also called after each load of the profile, which resets the character's look. That happens, for example,
// when the player buys Golds for the selected piece. If only other characters can use the piece, one of them
// is shown with it.
void EquipmentArmorController::TryOn() {
  if (!Selected()) return;
  const auto& own = *Own::Loadout();
  TriedLoadout tried(own);
  const auto& characters = ::Customization::CharacterData()->Characters;
  const auto other = std::ranges::find(characters, triedCharacter, &CustomizationCharacter::Uid);
  if (!triedCharacter.empty() && other != characters.end()) tried = TriedLoadout(**other, own);
  tried.WearArmor(Slot(), Selected()->Uid);
  if (triedSkin) tried.WearSkin(Slot(), *triedSkin);
  tried.ShowOn(*Customization);
}

// The skin is stored with the piece. The loadout's look, which other players see, has to be updated, too.
void EquipmentArmorController::OnSkinChanged() {
  if (Selected() && Selected() == InUse()) PutOn(*Selected(), false);
}

// --- changing the loadout ---

void EquipmentArmorController::PutOn(const Item& piece, bool isRemembered) {
  TriedLoadout own(*Own::Loadout());
  const std::string before = own.loadout.ArmorSet.Get(Slot());
  if (isRemembered && !before.empty()) own.loadout.PreviosArmorSet.Set(Slot(), before);
  own.WearArmor(Slot(), piece.Uid);
  own.Store();
}

void EquipmentArmorController::OnChosen(const Item& piece) {
  AnalyticsManager::Instance()->TrackArmor(piece.Uid);
}
