/*
 * Connects the skin tiles with the item's stored state, the preview and the buttons below the
 * list. UpdateView sets the item and its skins and may run while the list is closed; _OnEnable
 * then builds the tiles. A click on a tile sets `selected`, which decides what is previewed and,
 * through ButtonFor, which action is offered. Applying writes the skin into the item's state,
 * where Worn finds it again. For a purchase, beingBought marks the skin until one of BuyItem's
 * callbacks runs, and a bought skin that is still selected is applied at once.
 */
#include "game/menu/equipment/skins.h"

#include "engine/base/text.h"
#include "engine/base/version.h"
#include "engine/ui/button.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "game/account/analytics/analytics_manager.h"
#include "game/account/catalogue/find_item.h"
#include "game/account/character/customization.h"
#include "game/account/goods.h"
#include "game/account/own.h"
#include "game/account/wallet.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/equipment/gun_preview.h"
#include "game/menu/paying/can_pay.h"
#include "game/menu/paying/pack_offers.h"
#include "game/menu/paying/promo_iap_manager.h"
#include "game/widgets/item_widgets.h"
#include "game/widgets/toggle_button.h"

namespace {

bool IsOwned(const SkinDataItem& skin) {
  return Own::Store().HasItemInInventoty(skin.Uid);
}

int PriceOf(const SkinDataItem& skin) {
  return static_cast<int>(skin.VirtualCurrencyPrices.Get(PlayerCurrencyType::Golds));
}

// Skins that can only be won in tournaments are listed to show what there is to win, but not during a
// tournament.
bool IsListed(const SkinDataItem& skin) {
  // This only matters for tournament skins, because the test below lets all others through. Once
  // owned, a tournament skin is listed even if it is hidden here.
  const bool isHidden = skin.VisibleForInventoryOnly || Own::IsInTournament();
  return !skin.TournamentOnly || !isHidden || IsOwned(skin);
}

void Track(const SkinDataItem& skin, SkinActionType action) {
  AnalyticsManager::Instance()->TrackActionSkin(skin.Uid, action, false);
}

// Now and then, offers skins to players who keep looking at those of guns, except in the third universe.
void CountLook() {
  // CurrentLoadout counts from 0, so 2 is the third universe.
  constexpr int kWithoutOffers = 2;
  const auto profile = Own::Profile();
  if (!profile || profile->CurrentLoadout == kWithoutOffers) return;
  auto& analytics = *AnalyticsManager::Instance();
  const int looks = analytics.CheckGunSkinCount() + 1;
  analytics.SetCheckGunSkinCount(looks);
  // The offer comes at looks 10, 15, 20, 30, 40, 45, 50, 60 and so on. Look 30 fits both tests but
  // gives one offer.
  if (looks % 10 == 0 || looks % 15 == 0) PromoIapManager::Instance()->ShowBannerSkinCurrentEquippedWeapons();
}

}

// --- a tile ---

void SkinItem::WhenEnabled() {
  Get<ToggleButton>()->OnToggleButtonClick.Hear(this, &SkinItem::OnToggleButtonClick);
}

void SkinItem::UpdateView(std::shared_ptr<SkinDataItem> skin) {
  dataItem = std::move(skin);
  for (PreviewIcon* icon : Owner().GetAllBelow<PreviewIcon>(true))
    icon->UpdateView(dataItem->PreviewIcon, false);
}

// Needs an earlier UpdateView, since dataItem is null until then.
void SkinItem::ShowState(const std::string& wornUid, const std::string& selectedUid) {
  readyTick->SetActive(dataItem->Uid == wornUid);
  // A skin that isn't owned but has no price and isn't for tournaments gets no lock. ButtonFor
  // makes the same distinction: it offers such a skin to apply or in a pack, never to unlock.
  locked->SetActive(!IsOwned(*dataItem) && (PriceOf(*dataItem) > 0 || dataItem->TournamentOnly));
  Get<ToggleButton>()->SetIsOn(dataItem->Uid == selectedUid);
}

// --- the list ---

void EquipmentSkinsController::UpdateView(const ItemProgress::Id& item,
                                          const std::vector<std::string>& skinUids,
                                          DragWeaponPreview* preview) {
  // `item` has to be set before IsNew runs below, because IsNew compares against the state of the
  // current item.
  this->item = item;
  currentPreview = preview;
  dataItems.clear();
  for (const std::string& uid : skinUids) {
    const auto skin = FindItem<SkinDataItem>(uid);
    if (skin && IsListed(*skin)) dataItems.push_back(skin);
  }
  // An open list is refilled at once and has nothing to announce. A closed one only works out the
  // flag, and its tiles wait for _OnEnable.
  const bool isOpen = ActiveAndEnabled();
  hasNewSkins = !isOpen && std::ranges::any_of(dataItems, [this](const auto& skin) { return IsNew(*skin); });
  if (isOpen) FillContentWithItems();
}

// A skin whose version can't be read is never new. If no seen version can be read, every skin with
// a readable one is new. Otherwise it must be higher: 1.4 is new after 1.3, but not after 1.4.
bool EquipmentSkinsController::IsNew(const SkinDataItem& skin) const {
  const auto state = ItemProgress::StateOf(item);
  const auto version = Version::From(skin.Version), seen = Version::From(state ? state->NewSkinsVersion : "");
  return version && (!seen || *version > *seen);
}

void EquipmentSkinsController::_OnEnable() {
  EquipmentSkinsView& view = View();
  view.OnBtnApplyClickEvent.Hear(this, &EquipmentSkinsController::OnApplyBtn);
  view.OnBtnUnlockClickEvent.Hear(this, &EquipmentSkinsController::OnUnlockBtn);
  view.OnBtnGetInPackClickEvent.Hear(this, &EquipmentSkinsController::OnGetInPackBtn);
  // OnItemClick is static and shared by all tiles, so this also hears tiles that belong to another
  // list.
  SkinItem::OnItemClick.Hear(this, &EquipmentSkinsController::OnItemClick);
  Own::Wallet().OnBuyEvent.Hear(this, &EquipmentSkinsController::ShowStates);
  hasNewSkins = false;
  FillContentWithItems();
  view.scrollRect->SetVerticalPosition(1);
}

// Removes a skin that was only tried on.
void EquipmentSkinsController::_OnDisable() {
  const auto worn = Worn();
  // Must come before `selected` is cleared, since the comparison shows whether another skin is on
  // the preview. Clearing it makes the next opening start from the worn skin.
  if (worn && selected && worn != selected) Preview(*worn);
  selected = nullptr;
}

// The skin that the item has. If the player hasn't chosen one, that is the first, which everyone owns.
auto EquipmentSkinsController::Worn() const -> Skin {
  const auto state = ItemProgress::StateOf(item);
  // Only listed skins are searched, so a stored skin that isn't in dataItems also falls back to
  // the first one. The result is null only for an empty list.
  const auto found =
      std::ranges::find_if(dataItems, [&](const auto& skin) { return state && skin->Uid == state->SkinUid; });
  if (found != dataItems.end()) return *found;
  return dataItems.empty() ? nullptr : dataItems.front();
}

void EquipmentSkinsController::FillContentWithItems() {
  View().skins.Fit(dataItems, [](SkinItem& tile, const auto& skin) { tile.UpdateView(skin); });
  // Keeps the player's selection when the list is refilled. Skins are compared by pointer, not by
  // Uid, and a null selection is never found because dataItems has no null entries.
  if (std::ranges::find(dataItems, selected) == dataItems.end()) {
    selected = Worn();
    if (selected) Track(*selected, SkinActionType::Tab);
  }
  ShowStates();
}

void EquipmentSkinsController::ShowStates() {
  const auto worn = Worn();
  for (const auto& tile : View().skins.Shown())
    tile->ShowState(worn ? worn->Uid : "", selected ? selected->Uid : "");
  SwitchBottomButtons();
}

void EquipmentSkinsController::OnItemClick(const Ref<SkinItem>& tile) {
  selected = tile->DataItem();
  Track(*selected, SkinActionType::Tap);
  // An int in `item` means a gun, so looks at armour skins aren't counted.
  if (std::holds_alternative<int>(item)) CountLook();
  Preview(*selected);
  SwitchBottomButtons();
}

// Guns are changed directly on the preview model, and nothing happens if there is none yet. Armour
// is announced by event instead.
void EquipmentSkinsController::Preview(const SkinDataItem& skin) const {
  const int* gun = std::get_if<int>(&item);
  if (!gun) return Customization::OnSkinPreviewChanged.Raise(skin.Uid);
  GunPreview* model = currentPreview ? currentPreview->GetPreview() : nullptr;
  if (model) model->UpdateView(*gun, skin);
}

void EquipmentSkinsController::SwitchBottomButtons() {
  const EquipmentSkinsView& view = View();
  const Ref<SceneObject> shown = ButtonFor(selected);
  for (const auto* one :
       {&view.tournamentSkinHint, &view.btnUnlock, &view.btnApplied, &view.btnGetInPack, &view.btnApply})
    (*one)->SetActive(*one == shown);
  view.skinName->SetLocalizationKey(selected ? selected->DisplayName : "");
  // This also covers an empty selection: ButtonFor then returns nothing, so `selected` is not null
  // below.
  if (shown != view.btnUnlock) return;
  const int price = PriceOf(*selected);
  view.UnlockPrice->text = ToText(price);
  view.btnUnlock->Get<Button>()->interactable = selected != beingBought && CanPressPrice(price);
}

// The order of the tests matters. An unowned tournament skin with a price of 50 gets the hint, not
// the unlock button. An unowned skin with a price gets the unlock button even when Worn falls back
// to it as the first of the list.
Ref<SceneObject> EquipmentSkinsController::ButtonFor(const Skin& skin) const {
  const EquipmentSkinsView& view = View();
  if (!skin) return {};
  const bool isOwned = IsOwned(*skin);
  if (!isOwned && skin->TournamentOnly) return view.tournamentSkinHint;
  if (!isOwned && PriceOf(*skin) > 0) return view.btnUnlock;
  if (skin == Worn()) return view.btnApplied;
  return !isOwned && skin->InPack ? view.btnGetInPack : view.btnApply;
}

// --- applying and buying ---

void EquipmentSkinsController::OnGetInPackBtn() {
  if (selected) ShowPackWith(selected->Uid);
}

void EquipmentSkinsController::OnApplyBtn() {
  const auto state = ItemProgress::StateOf(item);
  if (!selected || !state) return;
  // The state has to change before ShowStates, since Worn reads SkinUid from it to place the tick
  // and choose the button.
  state->SkinUid = selected->Uid;
  ItemProgress::Store(item, true);
  Customization::OnSkinChanged.Raise();
  ShowStates();
  Track(*selected, SkinActionType::Apply);
}

void EquipmentSkinsController::OnUnlockBtn() {
  if (!selected) return;
  const int price = PriceOf(*selected);
  AnalyticsManager::Instance()->TrackInitiateSkinUnlock();
  if (!CanPay(price, "OnUnlockBtn()")) return Track(*selected, SkinActionType::Attempt);
  // Set before the buttons are switched, so that the unlock button is disabled while this skin is
  // being bought.
  beingBought = selected;
  SwitchBottomButtons();
  // The skin is captured by value because the player may select another one, or close the list,
  // before the answer comes.
  const auto finish = [this, skin = selected](bool isBought) {
    beingBought = nullptr;
    if (isBought) {
      Track(*skin, SkinActionType::Unlock);
      if (IsOfSlot(skin->Uid, "WeaponSkin"))
        PromoIapManager::Instance()->GetPlacementsManager().AddItemPlacementToBlackList(skin->Uid);
    }
    // After the list is closed, a purchase is still tracked, but it is neither applied nor shown.
    if (!ActiveAndEnabled()) return;
    // If the player has moved on to another skin, the bought one only loses its lock. After a
    // refusal, ShowStates enables the unlock button again if the price can still be paid.
    if (isBought && selected == skin) return OnApplyBtn();
    ShowStates();
  };
  PlayFabManager::Instance()->BuyItem(selected->Uid, PlayerCurrencyType::Golds, price,
                                      IfAlive(this, [finish] { finish(true); }),
                                      Refused(IfAlive(this, [finish] { finish(false); })));
}
