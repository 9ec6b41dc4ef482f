/*
 * Fills the equipment page from the profile's current loadout and reacts when that choice or an
 * item changes. Enabling the page registers the handlers, puts the shared figure in place, and
 * then updates the figure, ratings and supplies before the tiles. A change of loadout stores the
 * new index first, because the steps after it read the index back from the profile. The button
 * handlers do no more than activate another page, if the menu has it.
 */
#include "game/menu/loadout/loadout_hub.h"

#include "engine/base/text.h"
#include "engine/ui/text.h"
#include "engine/ui/widget_animator.h"
#include "game/account/analytics/analytics_manager.h"
#include "game/account/catalogue/find_item.h"
#include "game/account/character/armor.h"
#include "game/account/character/customization.h"
#include "game/account/own.h"
#include "game/framework/texts/localization_text.h"
#include "game/match/weapons/gun_manager.h"
#include "game/menu/equipment/armor_page.h"
#include "game/menu/equipment/customization_page.h"
#include "game/menu/equipment/info_panel.h"
#include "game/menu/equipment/weapon_page.h"
#include "game/menu/loadout/consumable_tile.h"
#include "game/menu/loadout/loadout_tile.h"
#include "game/menu/loadout/universe_selector.h"
#include "game/menu/parts/preview_switcher.h"
#include "game/menu/upgrades/get_more_popups.h"
#include "game/widgets/character_view.h"

// --- supplies ---

void EquipmentLoadoutView::UpdateConsumableTiles() {
  ammoTile->UpdateView();
  medkitTile->UpdateView();
}

void EquipmentLoadoutView::OnEquipmentBtnGrenadeClick() {
  // The tiles read the stock when they are updated and don't follow it, so the popup gets a
  // callback that refreshes them.
  ShowGetMore<PopupGetMoreAmmoView>(IfAlive(this, [this] { UpdateConsumableTiles(); }));
}
void EquipmentLoadoutView::OnEquipmentBtnMedikitClick() {
  ShowGetMore<PopupGetMoreMedikitsView>(IfAlive(this, [this] { UpdateConsumableTiles(); }));
}

// --- the page ---

void EquipmentLoadoutController::OnCreate() {
  animator = Get<WidgetAnimator>();
}

void EquipmentLoadoutController::_OnEnable() {
  EquipmentLoadoutView& view = View();
  view.OnEquipmentBtnWeaponClickEvent.Hear(this, &EquipmentLoadoutController::OnEquipmentWeaponBtn);
  view.OnEquipmentBtnMeleeClickEvent.Hear(this, &EquipmentLoadoutController::OnEquipmentMeleeBtn);
  view.OnEquipmentBtnArmorClickEvent.Hear(this, &EquipmentLoadoutController::OnEquipmentArmorBtn);
  view.OnEquipmentBtnShoesClickEvent.Hear(this, &EquipmentLoadoutController::OnEquipmentShoesBtn);
  view.OnEquipmentBtnCustomizationClickEvent.Hear(this,
                                                  &EquipmentLoadoutController::OnEquipmentCustomizationBtn);
  // A finished upgrade changes an item's level and an ended trial can empty a slot, so both events
  // refresh the whole page.
  ItemProgress::OnUpgradeEnded.Hear(this, &EquipmentLoadoutController::OnItemEnded);
  ItemProgress::OnTrialEnded.Hear(this, &EquipmentLoadoutController::OnItemEnded);
  if (AllItems<GunInitSettings>().empty())
    Log::Warning("EquipmentLoadoutController._OnEnable() can't load gunData");
  // The figure's parent may have been switched off by _OnDisable, so it is activated again before
  // ShowLoadout dresses the figure.
  PlaceFigure();
  ShowLoadout();
  UpdateTiles();
}

void EquipmentLoadoutController::_OnDisable() {
  if (const auto& body = Customization->networkModelContainer) body->Parent()->SetActive(false);
}

void EquipmentLoadoutController::PlaceFigure() {
  const auto& body = Customization->networkModelContainer;
  body->Parent()->SetActive(true);
  auto* switcher = Owner().Root().Get<PreviewCharacterPositionSwitcher>();
  // Swiping is connected to the figure only if the switch to this position succeeds; otherwise the
  // previous connection stays.
  if (switcher && switcher->Switch("CharacterLoadoutMenu"))
    characterSwipeForRotation->SetCharacter(switcher->character.Get());
}

// --- the loadout ---

int EquipmentLoadoutController::CurrentLoadout() const {
  const auto profile = Own::Profile();
  // Callers can pass -1 on to the tiles: they find no loadout at that index and stay unchanged.
  return profile ? profile->CurrentLoadout : -1;
}

std::shared_ptr<CustomizationSet> EquipmentLoadoutController::CurrentSet() const {
  return Customization->Sets.Get(Customization->CurrentSetName());
}

// The order matters: tracking comes first, then the range check, then the change. An `id` of -1
// therefore reports the universe of the current loadout and returns without changing anything.
// Choosing 2 while 0 is current stores 2, saves it if `network` is true, and updates the page.
void EquipmentLoadoutController::UpdateCurrentLoadoutValue(int id, const std::string&, bool network) {
  const auto profile = Own::Profile();
  if (!profile) return;
  AnalyticsManager::Instance()->TrackUserMoreThanOneIP();
  AnalyticsManager::Instance()->TrackIPSelected(
      View()._universeController->GetUniverseName(id < 0 ? profile->CurrentLoadout : id));
  if (id < 0 || id >= View()._universeController->AvailableUniversesNumber()) return;
  // The exchange stores the new index and compares the old one in a single step. Choosing the same
  // loadout again ends here, without a request to the backend or an animation.
  const bool isAnother = std::exchange(profile->CurrentLoadout, id) != id;
  if (!isAnother) return;
  if (network) PlayFabManager::Instance()->SetUserData("CurrentLoadout", ToText(id), true);
  ShowLoadout();
  // The tiles aren't updated here, only the animation is triggered. Until UpdateTiles is called,
  // they still show the previous loadout.
  animator->SetTrigger("Switch");
}

void EquipmentLoadoutController::ShowLoadout() {
  const auto loadout = Own::Loadout();
  if (!loadout) return;
  // The figure is dressed before the ratings are read.
  UpdateCharacter();
  attackRatioText->text = ToText(CurrentWeaponInfoPanel::GetAttackRatio(*loadout));
  defenseRatioText->text = ToText(RoundToInt(Armor::GetDefenseRatio()));
  View().UpdateConsumableTiles();
}

void EquipmentLoadoutController::UpdateCharacter() {
  // The character in the yard is updated too, or it would still wear the old loadout when the
  // player leaves the page.
  for (const auto& figure : {Customization, CustomizationOnLevel}) {
    figure->Setup(figure->CurrentLoadoutSet(), true, false, false);
    TakeWeapon(*figure);
  }
}

void EquipmentLoadoutController::TakeWeapon(::Customization& figure) {
  if (auto* guns = figure.Get<kv_GunManager>()) guns->TakeCurrentWeapon();
}

void EquipmentLoadoutController::UpdateTiles() {
  // The look can be null, for example if the set's name is unknown. Weapon tiles don't need it and
  // are still updated, while armor tiles and the character's name keep their content.
  const auto look = CurrentSet();
  for (const auto& tile : View().tiles) {
    const bool isWeapon = tile->type == EquipmentLoadoutTile::Type::PrimaryWeapon ||
                          tile->type == EquipmentLoadoutTile::Type::MeleeWeapon;
    if (isWeapon) {
      tile->UpdateWeapon(CurrentLoadout());
    } else if (look) {
      tile->UpdateArmor(*look, CurrentLoadout());
    }
  }
  const auto character = look ? ::Customization::CharacterOf(*look) : nullptr;
  if (character) View().characterName->SetLocalizationKey(character->DisplayName);
}

// When a trial ends, its item is removed from the loadout.
void EquipmentLoadoutController::OnItemEnded(const ItemProgress::Id&) {
  // ShowLoadout doesn't touch the tiles, so both calls are needed to bring the page up to date.
  ShowLoadout();
  UpdateTiles();
}

// --- to the other pages ---

template <class Page>
static void Open(const Ref<Page>& page) {
  if (page) page->Owner().SetActive(true);  // null if the menu doesn't have this page
}

void EquipmentLoadoutController::OnEquipmentWeaponBtn() {
  Open(View()._weaponController);
}
void EquipmentLoadoutController::OnEquipmentMeleeBtn() {
  Open(View()._meleeController);
}
void EquipmentLoadoutController::OnEquipmentArmorBtn() {
  Open(View()._armorController);
}
void EquipmentLoadoutController::OnEquipmentShoesBtn() {
  Open(View()._shoesController);
}
void EquipmentLoadoutController::OnEquipmentCustomizationBtn() {
  Open(View()._customizationController);
}
