/*
 * Runs the pages for weapons and armour: a list of items, a panel about the selected one and one
 * suitable action. The rows form two groups, the current character's items and those of other
 * characters in the same universe. A click sets `selected` and updates infoPanel, whose
 * OnViewUpdated event runs UpdateTiles to refresh the rows and buttons. Changes to the selected
 * item therefore go through ShowSelected. `selected` outlives a closed page unless the player
 * leaves with the back button.
 */
#include "game/menu/equipment/equipment_list.h"

#include "engine/base/text.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "game/account/analytics/analytics_manager.h"
#include "game/account/character/customization.h"
#include "game/account/character/worn_gear.h"
#include "game/account/own.h"
#include "game/account/wallet.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/equipment/tried_loadout.h"
#include "game/menu/loadout/loadout_hub.h"
#include "game/menu/paying/can_pay.h"
#include "game/menu/paying/pack_offers.h"
#include "game/menu/shell/background.h"
#include "game/menu/upgrades/get_more_popups.h"
#include "game/widgets/item_widgets.h"
#include "game/widgets/toggle_button.h"

namespace {

constexpr float kFreeAboveRow = 24;  // space above the row to which a page scrolls when it opens

// Items that can only be won in tournaments are listed to show what there is to win, but not during a
// tournament.
template <class Gear>
bool IsListed(const typename Gear::Item& item) {
  if (!item.TournamentOnly) return true;
  // A tournament item in the inventory is listed at any time. Otherwise VisibleForInventoryOnly
  // keeps it off the list even outside tournaments.
  return Own::Store().HasItemInInventoty(Gear::CatalogueId(item)) ||
         (!item.VisibleForInventoryOnly && !ItemInfoPanel<Gear>::IsTournament());
}

template <class Gear>
void TrackTrial() {
  auto& analytics = *AnalyticsManager::Instance();
  std::is_same_v<Gear, WeaponGear> ? analytics.TrackTrialWeapon() : analytics.TrackTrialArmor();
}

}

// --- the view ---

void EquipmentListView::WhenEnabled() {
  scrollRect->OnChanged.Hear(this, &EquipmentListView::OnScrollChanged);
}

void EquipmentListView::ShowButton(const Ref<SceneObject>& button) {
  // btnTrial is a component, so its owning object takes part in the comparison.
  Ref<SceneObject> trial = &btnTrial->Owner();
  for (const auto* one :
       {&btnReady, &btnEquip, &btnLocked, &btnPacks, &btnSwitchCharacter, &btnTournament, &trial})
    (*one)->SetActive(*one == button);
}

void EquipmentListView::OnScrollChanged() {
  const Rect view = scrollRect->Rect();
  bool above = false, below = false;
  for (const EquipmentItem* row : scrollRect->content->GetAllBelow<EquipmentItem>()) {
    if (!row->WithNotification()) continue;
    // Heights are measured in the scroll view's own space and grow upwards. If the view reaches
    // from -300 to 300, a marked row at 340 turns on the upper notification and one at -340 the
    // lower.
    const float height = PositionIn(scrollRect->Owner(), row->Owner()).y;
    above |= height > view.Max().y;
    below |= height < view.Min().y;
  }
  topNotification->SetActive(above);
  bottomNotification->SetActive(below);
}

// Waits for a frame, until the list has been laid out.
Routine EquipmentListView::ScrollTo(Ref<SceneObject> row) {
  co_await NextFrame();
  const SceneObject& content = *scrollRect->content;
  const float hidden = scrollRect->HiddenSize().y;
  // The distance from the top of the content to the top of the row, less the free space. With the
  // content's top at 0, the row at -500 and its upper edge 50 above that, this is 500 - 50 - 24 =
  // 426.
  const float above =
      RectOf(content).Max().y - PositionIn(content, *row).y - RectOf(*row).Max().y - kFreeAboveRow;
  // Position 1 is the top and 0 the bottom: 426 of 852 hidden units gives 0.5. The clamp handles
  // the first row, whose distance is negative because of the free space. If nothing is hidden,
  // there is nothing to scroll and nothing to divide by.
  if (hidden > 0) scrollRect->SetVerticalPosition(1 - std::clamp(above / hidden, 0.0f, 1.0f));
}

// --- the list ---

template <class Gear>
void EquipmentListController<Gear>::_OnEnable() {
  EquipmentListView& view = View();
  view.OnBtnEquipClickEvent.Hear(this, &EquipmentListController::OnEquipBtn);
  view.OnBtnTrialClickEvent.Hear(this, &EquipmentListController::OnTrialBtn);
  view.OnBtnUnlockClickEvent.Hear(this, &EquipmentListController::OnUnlockBtn);
  view.OnBtnPacksClickEvent.Hear(this, &EquipmentListController::OnPacksBtn);
  view.OnBtnSwitchCharacterClickEvent.Hear(this, &EquipmentListController::OnSwitchCharacterBtn);
  // The event is static, so one subscription covers all rows of this kind, including those created
  // later.
  Tile::OnItemClick.Hear(this, &EquipmentListController::OnItemClick);
  Own::Wallet().OnBuyEvent.Hear(this, &EquipmentListController::OnBuyPack);
  // Must be heard before SelectFirst below, or the first selection wouldn't update the rows and
  // buttons.
  infoPanel->OnViewUpdated.Hear(this, &EquipmentListController::UpdateTiles);
  ItemProgress::OnUpgradeEnded.Hear(this, &EquipmentListController::UpdateTiles);
  ItemProgress::OnTrialEnded.Hear(this, &EquipmentListController::OnTrialEnded);
  if (!Own::Profile()) return;
  FillContentWithItems();
  SelectFirst();
}

template <class Gear>
std::shared_ptr<CustomizationCharacter> EquipmentListController<Gear>::Character() const {
  return TriedLoadout(*Own::Loadout()).Character();
}

template <class Gear>
void EquipmentListController<Gear>::FillContentWithItems() {
  const auto character = Character();
  // If the catalogue doesn't know the character, the rows stay as they are.
  if (!character) return;
  std::vector<Entry> ownEntries, otherEntries = FindOtherItems(*character);
  for (const ItemPtr& item : ItemsOf(*character)) ownEntries.push_back({item, ""});
  const auto fill = [](Tile& tile, const Entry& entry) { tile.UpdateView(entry.item, entry.characterUid); };
  for (auto* entries : {&ownEntries, &otherEntries})
    std::erase_if(*entries, [](const Entry& entry) { return !IsListed<Gear>(*entry.item); });
  own.Fit(ownEntries, fill);
  others.Fit(otherEntries, fill);
  others.content->SetActive(!otherEntries.empty());
}

// Lists each item only once, with the first character who can use it.
template <class Gear>
auto EquipmentListController<Gear>::FindOtherItems(const CustomizationCharacter& character) const
    -> std::vector<Entry> {
  // Starts with the character's own items, so that they aren't listed again. If those are A and B,
  // and two others can use B and C, and C and D, the result is C for the first and D for the
  // second.
  std::set<ItemProgress::Id> known;
  for (const ItemPtr& item : ItemsOf(character)) known.insert(Gear::Id(*item));
  std::vector<Entry> found;
  for (const auto& other : ::Customization::CharacterData()->Characters) {
    if (other->UniverseName != character.UniverseName) continue;
    for (const ItemPtr& item : ItemsOf(*other)) {
      if (known.insert(Gear::Id(*item)).second) found.push_back({item, other->Uid});
    }
  }
  return found;
}

template <class Gear>
Ref<GearItem<Gear>> EquipmentListController<Gear>::TileOf(const ItemPtr& item) const {
  // Compares ids rather than pointers, and searches the character's own rows first. A null item
  // matches nothing, so SelectFirst can pass InUse() without a check.
  for (const auto& tiles : {own.Shown(), others.Shown()}) {
    for (const auto& tile : tiles) {
      if (item && Gear::Id(*tile->DataItem()) == Gear::Id(*item)) return tile;
    }
  }
  return {};
}

// Selects the item that was selected when the player left for the store. Otherwise, selects the equipped item
// or, if there is none, the first one.
template <class Gear>
void EquipmentListController<Gear>::SelectFirst() {
  Ref<Tile> first = TileOf(selected);
  if (!first) first = TileOf(InUse());
  // Only the character's own items serve as the last resort, not those of others.
  if (!first && !own.Shown().empty()) first = own.Shown().front();
  if (!first) return;
  // Takes the same path as a click by the player, so the preview, panel and buttons are all
  // updated.
  OnItemClick(first);
  StartRoutine(View().ScrollTo(&first->Owner()));
}

template <class Gear>
void EquipmentListController<Gear>::OnItemClick(const Ref<Tile>& tile) {
  selected = tile->DataItem();
  const auto state = ItemProgress::StateOf(Gear::Id(*selected));
  // The exchange comes last in the condition, so a tournament doesn't clear the flag. The first
  // click clears and stores it; later clicks find it false and store nothing.
  if (state && !ItemInfoPanel<Gear>::IsTournament() && std::exchange(state->JustUnlocked, false))
    ItemProgress::Store(Gear::Id(*selected), true);
  // Do this before the preview changes: it removes a skin that was only tried on from the previous item.
  View().InfoToggleButton->Click();
  Preview(*tile);
  // Must come before ShowSelected, because SwitchBottomButtons checks whether AvailableOnlyFor is
  // visible before it shows the trial hint.
  SwitchAvailableOnlyFor(tile->CharacterUid());
  ShowSelected();
}

template <class Gear>
void EquipmentListController<Gear>::ShowSelected() {
  infoPanel->UpdateView(selected, InUse());
}

template <class Gear>
void EquipmentListController<Gear>::SwitchAvailableOnlyFor(const std::string& characterUid) {
  const EquipmentListView& view = View();
  const auto& characters = ::Customization::CharacterData()->Characters;
  const auto found = std::ranges::find(characters, characterUid, &CustomizationCharacter::Uid);
  // Without a known character who has a picture, the whole hint is hidden.
  const bool isKnown = found != characters.end() && !(*found)->PreviewIcon.empty();
  view.AvailableOnlyFor->SetActive(isKnown);
  if (!isKnown) return;
  view.AvailableOnlyFor_Image->UpdateView((*found)->PreviewIcon, false);
  view.AvailableOnlyFor_Text->SetLocalizationKey((*found)->DisplayName);
}

template <class Gear>
void EquipmentListController<Gear>::UpdateTiles() {
  // Events can arrive before anything is selected, and SwitchBottomButtons dereferences the
  // selection.
  if (!selected) return;
  const ItemPtr inUse = InUse();
  const auto isSame = [](const Tile& tile, const ItemPtr& item) {
    return item && Gear::Id(*tile.DataItem()) == Gear::Id(*item);
  };
  for (const auto& tiles : {own.Shown(), others.Shown()}) {
    for (const auto& tile : tiles) tile->UpdateStates(isSame(*tile, inUse), isSame(*tile, selected));
  }
  // The rows' marks may have changed without any scrolling, so the notifications at the edges are
  // worked out again. This must follow the loop that sets the marks.
  View().OnScrollChanged();
  SwitchBottomButtons();
}

// --- actions for the selected item ---

template <class Gear>
void EquipmentListController<Gear>::SwitchBottomButtons() {
  EquipmentListView& view = View();
  view.ShowButton(SuitableButton());
  view.TrialButtonPrice->text = ToText(selected->TrialPrice);
  // The button is disabled while the answer for this item is pending, so that a second press can't
  // request the same trial again.
  view.btnTrial->interactable = beingTried != selected && CanPressPrice(selected->TrialPrice);
  const auto state = infoPanel->CurrentState();
  const bool isOnTrial = state && state->TrialTimestamp > 0 && !ItemInfoPanel<Gear>::IsTournament();
  // The hint and AvailableOnlyFor are shown in the same place.
  view.trialHint->SetActive(isOnTrial && !view.AvailableOnlyFor->ActiveSelf());
}

template <class Gear>
Ref<SceneObject> EquipmentListController<Gear>::SuitableButton() const {
  const EquipmentListView& view = View();
  if (!infoPanel->CurrentState()) return {};
  const Ref<Tile> tile = TileOf(selected);
  // The order of these checks decides which action wins. An item of another character always leads
  // to switching, even if it is also locked, and the obstacles are checked before the item counts
  // as equipped.
  if (tile && !tile->CharacterUid().empty()) return view.btnSwitchCharacter;
  if (infoPanel->LockedInPack()) return view.btnPacks;
  if (infoPanel->TournamentOnly()) return view.btnTournament;
  if (infoPanel->Locked()) return view.btnLocked;
  const ItemPtr inUse = InUse();
  if (inUse && Gear::Id(*inUse) == Gear::Id(*selected)) return view.btnReady;
  // The conversion gives both branches the same type.
  return infoPanel->CanUseTrial() ? Ref<SceneObject>(&view.btnTrial->Owner()) : view.btnEquip;
}

template <class Gear>
void EquipmentListController<Gear>::EachFrame() {
  // SwitchBottomButtons shows the hint only during a trial, so a hidden hint means there is no
  // countdown to update.
  if (!View().trialHint->ActiveSelf()) return;
  if (const auto state = infoPanel->CurrentState())
    View().trialHintCountdown->text = ItemProgress::TimeLeft(state->TrialTimestamp);
}

template <class Gear>
void EquipmentListController<Gear>::Equip() {
  // Must be read before PutOn, after which InUse() would no longer give the replaced item.
  const ItemPtr replaced = InUse();
  PutOn(*selected, replaced && WornGear::IsOwn(Gear::Id(*replaced)));
  ShowSelected();
  View()._loadOutController->UpdateCharacter();
}

template <class Gear>
void EquipmentListController<Gear>::OnEquipBtn() {
  if (!selected || !infoPanel->CurrentState()) return;
  Equip();
  // Called only for the equip button. A trial that has been paid for goes through Equip alone.
  OnChosen(*selected);
}

// The trial starts even if the page closes before the answer. The item is only equipped if it is still
// selected.
template <class Gear>
void EquipmentListController<Gear>::OnTrialBtn() {
  if (!selected || !CanPay(selected->TrialPrice, "OnTrialBtn()")) return;
  // Set before the buttons are refreshed, which is what disables the trial button until the answer
  // comes.
  beingTried = selected;
  SwitchBottomButtons();
  ItemProgress::TryForGolds(Gear::Id(*selected), IfAlive(this, [this, item = selected](bool isPaid) {
                              // Also cleared when the payment fails, since the button would
                              // otherwise stay disabled for this item.
                              beingTried = nullptr;
                              if (isPaid) TrackTrial<Gear>();
                              if (!ActiveAndEnabled()) return;
                              // Equip updates the panel itself. In the other cases, ShowSelected
                              // does so, which also enables the button again.
                              if (isPaid && selected == item) return Equip();
                              ShowSelected();
                            }));
}

// The loadout now contains its previous item again.
template <class Gear>
void EquipmentListController<Gear>::OnTrialEnded() {
  if (selected) ShowSelected();
  View()._loadOutController->UpdateCharacter();
}

// --- leaving for other pages ---

template <class Gear>
void EquipmentListController<Gear>::OnBuyPack() {
  // IsListed depends on the inventory, so a purchase can add rows. They must exist before the
  // panel and their states are refreshed.
  FillContentWithItems();
  if (selected) ShowSelected();
}

template <class Gear>
void EquipmentListController<Gear>::OnPacksBtn() {
  if (selected) ShowPackWith(Gear::CatalogueId(*selected));
}

template <class Gear>
void EquipmentListController<Gear>::OnUnlockBtn() {
  ShowPopup<PopupGetMoreExperienceView>();
}

template <class Gear>
void EquipmentListController<Gear>::OnSwitchCharacterBtn() {
  // Leaves this page first, which also clears the selection, and then opens the character page
  // from the loadout.
  OnBackBtn();
  View()._loadOutController->View().OnEquipmentBtnCustomizationClick();
}

template <class Gear>
void EquipmentListController<Gear>::OnBackBtn() {
  selected = nullptr;  // the next visit starts with the equipped item
  MenuPageController::OnBackBtn();
}

// As with the rows, the bodies are in this file, so a further kind of gear must be instantiated
// here.
template class EquipmentListController<WeaponGear>;
template class EquipmentListController<ArmorGear>;
