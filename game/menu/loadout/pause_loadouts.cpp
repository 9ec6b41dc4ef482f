/*
 * Lets the player look through the loadouts during a match and changes the account's choice only
 * when they apply one. The loadout on view is kept in currentLoadout, while the profile keeps the
 * one in use. Shared code that reads the profile's index runs inside a short-lived Browsing
 * object, which swaps the viewed index in and puts the old one back. Opening the page waits one
 * frame and then takes the same path as a later selection, through UpdateLoadoutView.
 */
#include "game/menu/loadout/pause_loadouts.h"

#include "engine/base/text.h"
#include "engine/time/time.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/text.h"
#include "engine/ui/widget_animator.h"
#include "game/account/analytics/analytics_manager.h"
#include "game/account/character/armor.h"
#include "game/account/character/customization.h"
#include "game/account/own.h"
#include "game/account/playfab_manager.h"
#include "game/framework/core/popup_manager.h"
#include "game/match/weapons/gun_manager.h"
#include "game/menu/equipment/info_panel.h"
#include "game/menu/loadout/consumable_tile.h"
#include "game/menu/loadout/loadout_tile.h"
#include "game/menu/loadout/universe_selector.h"
#include "game/menu/upgrades/get_more_popups.h"
#include "game/widgets/character_view.h"

namespace {

// The figure, ratings and pictures always use the account's current loadout. While this object exists, that
// is the one being shown.
class Browsing {
 public:
  // profile_ is declared before own_ and so is already set when own_ swaps the index through it.
  // If loadout 0 is in use and 2 is viewed, CurrentLoadout is 2 until the destructor restores 0.
  // The profile must not be null.
  Browsing(std::shared_ptr<PlayerSettingsData> profile, int index)
      : profile_(std::move(profile)), own_(std::exchange(profile_->CurrentLoadout, index)) {}
  // Restores the index on every way out of the scope, including early returns. Any change made to
  // CurrentLoadout in the meantime is lost.
  ~Browsing() { profile_->CurrentLoadout = own_; }
  Browsing(const Browsing&) = delete;

 private:
  std::shared_ptr<PlayerSettingsData> profile_;
  int own_;
};

}

namespace PauseLoadouts {

// --- grenades and medikits ---

void EquipmentLoadoutView::UpdateConsumableTiles() {
  // The refresh runs as a routine, so it is started only while the object is active. Enabling the
  // page calls this again, which makes up for a skipped refresh.
  if (Owner().Active()) StartRoutine(RefreshConsumables());
}

Routine EquipmentLoadoutView::RefreshConsumables() {
  co_await NextFrame();
  // There are two sets of tiles, one for each state. Without a registered offer the player can't
  // buy, so the unavailable set is shown and filled.
  const auto* offer = PopupManager::Instance()->GetRegisteredPopup<PopupGetMoreAmmoView>();
  const bool canBuy = offer && offer->CanBuy();
  medikitsGrenadesAvailableState->SetActive(canBuy);
  medikitsGrenadesUnavailableState->SetActive(!canBuy);
  (canBuy ? ammoTile : unavailableAmmoTile)->UpdateView();
  (canBuy ? medkitTile : unavailableMedkitTile)->UpdateView();
}

void EquipmentLoadoutView::OnEquipmentBtnGrenadeClick() {
  ShowGetMore<PopupGetMoreAmmoView>(IfAlive(this, [this] { UpdateConsumableTiles(); }));
}
void EquipmentLoadoutView::OnEquipmentBtnMedikitClick() {
  ShowGetMore<PopupGetMoreMedikitsView>(IfAlive(this, [this] { UpdateConsumableTiles(); }));
}

// --- choosing a loadout ---

void EquipmentLoadoutController::OnCreate() {
  animator = Get<WidgetAnimator>();
  group = Get<CanvasGroup>();
}

void EquipmentLoadoutController::_OnEnable() {
  View().OnLoadoutsBtnApplyClickEvent.Hear(this, &EquipmentLoadoutController::OnEquipmentApplyBtn);
  if (AllItems<GunInitSettings>().empty())
    Log::Warning("EquipmentLoadoutController._OnEnable() can't load gunData");
  const auto profile = Own::Profile();
  if (!profile) return;
  // Only the first opening takes the loadout in use. Later ones return to the loadout that the
  // player viewed last.
  if (currentLoadout < 0) currentLoadout = profile->CurrentLoadout;
  if (auto* storage = previewCustomization ? previewCustomization->Get<PlayerSettingsStorage>() : nullptr) {
    // The listeners read the profile when they are notified, so the viewed index has to be in
    // place during the call.
    const Browsing browsing(profile, currentLoadout);
    storage->NotifyListeners();
  }
  if (characterTransform) {
    characterTransform->SetActive(true);
    characterSwipeForRotation->SetCharacter(characterTransform.Get());
  }
  // Hides the page until ShowFirst has filled it a frame later. Once UpdateLoadoutView has stored
  // a frame number in shownIn, reopening keeps the old tiles visible instead.
  if (group && shownIn < 0) group->opacity = 0;  // the tiles are still empty
  StartRoutine(ShowFirst());
  View().UpdateConsumableTiles();
}

void EquipmentLoadoutController::_OnDisable() {
  if (characterTransform) characterTransform->SetActive(false);
}

Routine EquipmentLoadoutController::ShowFirst() {
  co_await NextFrame();
  // No animation here, so the tiles are filled directly, before the group becomes visible again.
  UpdateLoadoutView(currentLoadout, false);
  if (group) group->opacity = 1;
}

// When the page opens, the selector also chooses the current loadout. Ignore a second call in the same frame.
void EquipmentLoadoutController::UpdateLoadoutView(int index, bool animate) {
  const auto profile = Own::Profile();
  if (!profile || index < 0 || index >= std::ssize(profile->Loadouts)) return;
  // The exchange records this frame and compares it with the one of the last call. If the first
  // call in frame 100 shows loadout 1, a second one for 1 in that frame is dropped, but one for 2
  // goes through. In frame 101, loadout 1 can be shown again.
  if (std::exchange(shownIn, Time::FrameCount()) == Time::FrameCount() && index == currentLoadout) return;
  currentLoadout = index;
  // Compares with the loadout in use, so this must stay outside the Browsing scope below, where
  // both indexes are equal and the button would always be hidden.
  View().btnApply->SetActive(index != profile->CurrentLoadout);
  {
    const Browsing browsing(profile, index);
    UpdateCharacter();
    UpdateAttackDefenseRatio();
  }
  // With animation, only the trigger is set, and the tiles keep the previous loadout until
  // UpdateTiles is called.
  animate ? Switch() : UpdateTiles();
}

void EquipmentLoadoutController::UpdateCharacter() {
  if (!previewCustomization) return;
  previewCustomization->Setup(previewCustomization->CurrentLoadoutSet(), true, false, false);
  if (auto* guns = previewCustomization->Get<kv_GunManager>()) guns->TakeCurrentWeapon();
}

void EquipmentLoadoutController::UpdateAttackDefenseRatio() {
  // A copy, so that replacing the weapon doesn't change the profile. During a melee attack or a
  // throw, the rating would otherwise be that of the melee weapon or grenade instead of the gun.
  auto carried = *Own::Loadout();
  carried.PrimaryWeaponID = View().primaryWeaponTile->MainGunOf(carried);
  attackRatioText->text = ToText(CurrentWeaponInfoPanel::GetAttackRatio(carried));
  defenseRatioText->text = ToText(RoundToInt(Armor::GetDefenseRatio()));
}

void EquipmentLoadoutController::Switch() {
  if (animator && animator->ActiveAndEnabled()) animator->SetTrigger("Switch");
}

void EquipmentLoadoutController::UpdateTiles() {
  const auto profile = Own::Profile();
  if (!previewCustomization || !profile) return;
  // UpdateTiles may run after UpdateLoadoutView has returned and its Browsing has ended, so it
  // needs its own. The name of the current set depends on it.
  const Browsing browsing(profile, currentLoadout);
  const EquipmentLoadoutView& view = View();
  view.primaryWeaponTile->UpdateWeapon(currentLoadout);
  view.meleeTile->UpdateWeapon(currentLoadout);
  const auto look = previewCustomization->Sets.Get(previewCustomization->CurrentSetName());
  // Without a look, the two weapon tiles are already up to date, and the armor and character tiles
  // stay as they were.
  if (!look) return;
  view.chestGearTile->UpdateArmor(*look, currentLoadout);
  view.legGearTile->UpdateArmor(*look, currentLoadout);
  view.characterTile->UpdateView(*look, currentLoadout);
}

// The new loadout is used in the next life.
void EquipmentLoadoutController::OnEquipmentApplyBtn() {
  const auto profile = Own::Profile();
  if (!profile || currentLoadout < 0 || currentLoadout == profile->CurrentLoadout) return;
  AnalyticsManager::Instance()->TrackChangeLoadoutsAtRespawnPause();
  // The lasting change, made with no Browsing alive, since its destructor would undo it. The
  // backend then gets the same index, and the button disappears because the viewed loadout is now
  // the one in use.
  profile->CurrentLoadout = currentLoadout;
  PlayFabManager::Instance()->SetUserData("CurrentLoadout", ToText(currentLoadout), true);
  View().btnApply->SetActive(false);
}

}
