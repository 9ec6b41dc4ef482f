/*
 * Fills the blueprint section of an item's page and handles its buttons, for weapons and armour
 * alike. UpdateView must run before any click, because it stores the info panel from which the
 * handlers take the item and its state. Building with blueprints changes and stores the state
 * here. Building with Golds is left to the store, and the page is refreshed once the answer
 * arrives.
 */
#include "game/menu/upgrades/blueprints_panel.h"

#include "engine/base/text.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "game/account/analytics/analytics_manager.h"
#include "game/account/goods.h"
#include "game/account/own.h"
#include "game/menu/paying/buy_controller.h"
#include "game/menu/paying/can_pay.h"
#include "game/menu/paying/promo_iap_manager.h"
#include "game/menu/upgrades/get_more_popups.h"
#include "game/menu/upgrades/upgrade_popups.h"

namespace {

// Offers skins for a weapon that was just built for the third universe. For other universes, the weapon page
// does so when the player equips the weapon.
void OfferSkins(const GunInitSettings& gun) {
  constexpr int kAtOnce = 2;
  if (Own::Profile()->CurrentLoadout == kAtOnce) PromoIapManager::Instance()->ShowBannerSkinWeapon(gun.GunID);
}
void OfferSkins(const BodyPartItem&) {}

}

template <class Gear>
void BlueprintsPanel<Gear>::UpdateView(ItemInfoPanel<Gear>& panel) {
  curInfoPanel = &panel;
  const auto& item = *panel.Shown();
  // Surplus blueprints aren't shown: with 12 held and 10 needed, the text is "10 / 10" and the
  // ready state appears.
  const int needed = item.BlueprintsNeeded, held = std::min(panel.CurrentState()->Blueprints, needed);
  progressText->text = Format("{0} / {1}", held, needed);
  readyState->SetActive(held == needed);
  notReadyState->SetActive(held < needed);
  accelerateNowPriceText->text = ToText(item.AccelerateNowPrice);
  accelerateNowButton->interactable = CanPressPrice(item.AccelerateNowPrice);
  findMoreButton->SetActive(PopupManager::Instance()->GetRegisteredPopup<PopupFindMoreConsumesView>());
}

template <class Gear>
void BlueprintsPanel<Gear>::OnAssembleButtonClick() {
  const auto item = curInfoPanel->Shown();
  const auto state = curInfoPanel->CurrentState();
  if (!state) return;
  LastAssembled = Gear::Id(*item);
  state->Assembled = true;
  // ReadinessOf checks this flag first, so the built item would otherwise still be marked as new.
  state->JustUnlocked = false;
  curInfoPanel->Refresh();
  ItemProgress::Store(Gear::Id(*item), true);
  AnalyticsManager::Instance()->TrackItemAssembled();
  OfferSkins(*item);
  ShowPopup<PopupItemAssembledView>([&](auto& popup) { popup.UpdateFor(*state, *item); });
}

template <class Gear>
void BlueprintsPanel<Gear>::OnAccelerateNowButtonClick() {
  const auto& item = *curInfoPanel->Shown();
  if (!CanPay(item.AccelerateNowPrice, "OnAccelerateNowButtonClick()")) return;
  accelerateNowButton->interactable = false;
  // Also enables the button again.
  const Callback refresh = IfAlive(this, [this] { curInfoPanel->Refresh(); });
  // Not tied to the panel as a whole: if the panel is gone by then, the purchase is still tracked
  // and just the refresh is skipped.
  const auto built = [refresh] {
    AnalyticsManager::Instance()->TrackPurchase("Assemble Now");
    refresh();
  };
  Own::Store().AccelerateItemNow(Gear::CatalogueId(item), built, Refused(refresh));
  AnalyticsManager::Instance()->TrackGoldTap();
}

template <class Gear>
void BlueprintsPanel<Gear>::OnFindInCratesButtonClick() {
  auto* popup = PopupManager::Instance()->GetRegisteredPopup<PopupFindMoreConsumesView>();
  if (!popup) return;
  // This closes all popups on its way to the store, so the armour popup has to be shown
  // afterwards.
  popup->OnCratesButtonClick();
  BuyController::IsFindMore = true;
  if (std::is_same_v<Gear, ArmorGear>) popup->Show();  // on top of the store
}

// The member templates are defined in this file, so each kind of gear needs its instantiation here
// to link.
template class BlueprintsPanel<WeaponGear>;
template class BlueprintsPanel<ArmorGear>;
