/*
 * Lets the player try on characters, hair, beards and accessories before choosing them. Opening a
 * tab copies the equipped loadout into `tried`; selecting a row changes only that copy and shows
 * it on the figure, and OnChooseBtn stores it. Colours are the exception: SetTone also writes them
 * into the equipped loadout at once, and StoreTones saves them shortly afterwards. UpdateStates
 * then works out the rows' signs and the single visible button again from the profile, the
 * equipped loadout and `selected`.
 */
#include "game/menu/equipment/customization_page.h"

#include "engine/base/text.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"
#include "game/account/analytics/analytics_manager.h"
#include "game/account/character/armor.h"
#include "game/account/character/customization.h"
#include "game/account/goods.h"
#include "game/account/own.h"
#include "game/account/wallet.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/loadout/loadout_hub.h"
#include "game/menu/parts/preview_switcher.h"
#include "game/menu/paying/can_pay.h"
#include "game/menu/paying/pack_offers.h"
#include "game/menu/shell/background.h"
#include "game/widgets/character_view.h"
#include "game/widgets/item_widgets.h"
#include "game/widgets/toggle_button.h"

namespace {

constexpr const char* kStoreTones = "StoreTones";
constexpr float kRest = 0.5f;  // seconds after the last change of a colour until it is saved

// --- prices, and what the player may use ---

std::string CatalogueId(const CustomizationDataItem& item) {
  // Characters are sold under their ItemId and everything else under its Uid. Ownership, purchases
  // and packs need this id, while TriedLoadout::Wears is asked with the Uid.
  const auto* character = dynamic_cast<const CustomizationCharacter*>(&item);
  return character ? character->ItemId : item.Uid;
}

bool IsOwned(const CustomizationDataItem& item) {
  const std::string id = CatalogueId(item);
  const auto state = Own::Profile()->Items.Get(id);
  // Either record is enough: an entry marked as paid in the profile, or the item in the store's
  // inventory.
  return (state && state->Paid) || Own::Store().HasItemInInventoty(id);
}

struct Price {
  CurrencyType currency = CurrencyType::Gold;
  int amount = 0;

  const char* Code() const {
    return currency == CurrencyType::Gold ? PlayerCurrencyType::Golds : PlayerCurrencyType::Credits;
  }
};
Price PriceOf(const CustomizationDataItem& item) {
  const auto price = [&](const char* code) { return static_cast<int>(item.VirtualCurrencyPrices.Get(code)); };
  // Credits win if an item has both prices: 500 Credits and 20 Golds give 500 Credits. An amount
  // of 0 means that the item is free, which IsLocked and SwitchBottomButtons rely on.
  if (const int credits = price(PlayerCurrencyType::Credits)) return {CurrencyType::Credits, credits};
  return {CurrencyType::Gold, price(PlayerCurrencyType::Golds)};
}

// Reaching LevelToUnlock exactly is enough, and tournaments ignore levels.
bool LacksLevel(const CustomizationDataItem& item) {
  return !Own::Profile()->Tournament.TournamentMode() &&
         Own::Profile()->Progress.CurrentLevel < item.LevelToUnlock;
}
bool IsLocked(const CustomizationDataItem& item) {
  // A level that is too low locks even an owned item. A free item outside the packs needs no
  // ownership, so with LevelToUnlock 5 it is locked at level 4 and open at level 5.
  return LacksLevel(item) || (!IsOwned(item) && (item.InPack || PriceOf(item).amount > 0));
}

}

// --- a row ---

void CustomizationItem::WhenEnabled() {
  Get<ToggleButton>()->OnToggleButtonClick.Hear(this, &CustomizationItem::OnToggleButtonClick);
}

void CustomizationItem::UpdateView(std::shared_ptr<CustomizationDataItem> item, const std::string& picture) {
  DataItem = std::move(item);
  icon->UpdateView(picture, false);
  // A row without a title gets only its picture, and its rarity view isn't touched either.
  if (!titleText) return;
  const auto* character = dynamic_cast<const CustomizationCharacter*>(DataItem.get());
  titleText->SetLocalizationKey(character ? character->DisplayName : DataItem->Name);
  rarityView->UpdateView(DataItem->Rarity);
}

void CustomizationItem::ShowState(bool isWorn, bool isSelected, bool isLocked) {
  SetSelected(isSelected);
  // A row without a ready tick can show only the lock, so isWorn has no effect there.
  if (!readyTick) return lockedTick->SetActive(isLocked);
  // The lock takes precedence over the tick, even on an item that is worn.
  ShowSign(isLocked ? lockedTick : isWorn ? readyTick : nullptr);
}

// --- the page ---

void EquipmentCustomizationView::ShowButton(const Ref<SceneObject>& button) {
  // The purchase buttons are components, so it is their owning objects that are compared. Callers
  // must pass the owner too, as SwitchBottomButtons does.
  Ref<SceneObject> golds = &btnGetNow->Owner(), credits = &btnGetNowCredits->Owner();
  for (const auto* one : {&btnReady, &btnChoose, &btnPacks, &btnLocked, &golds, &credits})
    (*one)->SetActive(*one == button);
}

void EquipmentCustomizationController::OnCreate() {
  ItemProgress::OnTrialEnded.Add(this, &EquipmentCustomizationController::OnTrialEnded);
}

// These looks may contain items whose trial has just ended, so forget them.
void EquipmentCustomizationController::OnTrialEnded(const ItemProgress::Id&) {
  kept->clear();
}

TriedLoadout EquipmentCustomizationController::Worn() const {
  // Reads the equipped loadout afresh on each call, so the result includes colours that SetTone
  // has just written. There must be a loadout, which _OnEnable checks before it opens a tab.
  return TriedLoadout(*Own::Loadout());
}

void EquipmentCustomizationController::_OnEnable() {
  EquipmentCustomizationView& view = View();
  view.OnBtnChooseClickEvent.Hear(this, &EquipmentCustomizationController::OnChooseBtn);
  view.OnBtnGetNowClickEvent.Hear(this, &EquipmentCustomizationController::OnGetNowBtn);
  view.OnBtnPacksClickEvent.Hear(this, &EquipmentCustomizationController::OnPacksBtn);
  view.OnTabClickEvent.Hear(this, &EquipmentCustomizationController::ShowPart);
  Own::Wallet().OnBuyEvent.Hear(this, &EquipmentCustomizationController::OnBuyPack);
  Customization->playerSettingsStorage->OnDataLoaded.Hear(this, &EquipmentCustomizationController::ShowTried);
  notices->SetActive(false);
  PlaceFigure();
  // The lists dereference both the loadout and the catalogue, so no tab opens without them. The
  // leading :: is needed because the member Customization hides the class of the same name.
  if (!Own::Loadout() || !::Customization::CharacterData()) return;
  for (const auto& tab : view.tabs) tab->SetIsOn(tab == view.tabs.front());
  // Called directly, so that the list is filled whichever tab was on before. 0 is
  // Part::Characters.
  ShowPart(0);
}

void EquipmentCustomizationController::PlaceFigure() {
  Customization->networkModelContainer->Parent()->SetActive(true);
  auto* switcher = Owner().Root().Get<PreviewCharacterPositionSwitcher>();
  // Swiping gets its character only if the switch to this position succeeds.
  if (switcher && switcher->Switch("CharacterCustomization"))
    characterSwipeForRotation->SetCharacter(switcher->character.Get());
}

void EquipmentCustomizationController::_OnDisable() {
  if (notices) notices->SetActive(true);
  if (const auto& body = Customization->networkModelContainer) body->Parent()->SetActive(false);
  // Saves a colour change that is still waiting for its timer.
  StoreTones();
}

// Each tab starts with what the character is really wearing.
void EquipmentCustomizationController::ShowPart(int number) {
  part = static_cast<Part>(number);
  // Drops whatever was tried on in the previous tab but not chosen.
  tried = Worn();
  const auto character = tried->Character();
  if (!character) return;
  // Characters are listed in two steps, first the universes and then the characters of one of
  // them. The page starts with the universe of the equipped character. The other tabs have a
  // single list.
  View().universes.content->SetActive(part == Part::Characters);
  if (part == Part::Characters) {
    FillUniverses();
    return ShowUniverse(character->UniverseIcon);
  }
  // The figure may still be hidden because the last universe shown had no characters.
  ShowFigure(true);
  FillItems();
}

// --- universes ---

void EquipmentCustomizationController::FillUniverses() {
  // A universe is represented by an item in which only UniverseIcon is filled in, and that picture
  // is also its identity. Universes with a visible character come first, in the catalogue's order,
  // followed by the locked ones. Characters with the icons A, B and A and a locked universe C give
  // the rows A, B and C.
  const auto catalogue = ::Customization::CharacterData();
  std::vector<Item> universes;
  const auto add = [&](const std::string& icon) {
    const auto known =
        std::ranges::any_of(universes, [&](const Item& one) { return one->UniverseIcon == icon; });
    if (known) return;
    universes.push_back(std::make_shared<CustomizationDataItem>());
    universes.back()->UniverseIcon = icon;
  };
  for (const auto& character : catalogue->Characters) {
    if (character->Visible) add(character->UniverseIcon);
  }
  for (const std::string& locked : catalogue->LockedUniverses) add(locked);
  View().universes.Fit(universes, [this](CustomizationItem& tile, const Item& universe) {
    tile.UpdateView(universe, universe->UniverseIcon);
    tile.OnItemClick.Hear(this, &EquipmentCustomizationController::OnUniverseClick);
  });
}

void EquipmentCustomizationController::ShowUniverse(const std::string& icon) {
  // Must be set before ItemsOfPart is called, because that filters the characters by it.
  currentUniverse = icon;
  ShowFigure(!ItemsOfPart().empty());
  FillItems();
}

void EquipmentCustomizationController::ShowFigure(bool isThere) {
  View().UniverseLocked->SetActive(!isThere);
  Customization->networkModelContainer->Parent()->SetActive(isThere);
}

// --- the list ---

const CustomizationCharacter::BodyPart& EquipmentCustomizationController::BodyPart() const {
  // Needs a tried character that the catalogue knows; ShowPart returns early without one. Any part
  // other than Hair and Beard gives the accessories, so callers must rule out Characters first.
  const CustomizationCharacter& character = *tried->Character();
  return part == Part::Hair ? character.Hair : part == Part::Beard ? character.Beard : character.Accessories;
}

auto EquipmentCustomizationController::ItemsOfPart() const -> std::vector<Item> {
  std::vector<Item> found;
  if (part != Part::Characters) {
    for (const auto& item : BodyPart().Items) found.push_back(item);
  } else {
    for (const auto& character : ::Customization::CharacterData()->Characters) {
      if (character->UniverseIcon == currentUniverse) found.push_back(character);
    }
  }
  // Hidden items are left out even if they are worn. FillItems then finds no worn row and selects
  // the first one.
  std::erase_if(found, [](const Item& item) { return !item->Visible; });
  return found;
}

void EquipmentCustomizationController::FillItems() {
  const auto items = ItemsOfPart();
  View().items.Fit(items, [this](CustomizationItem& tile, const Item& item) {
    tile.UpdateView(item, item->PreviewIcon);
    tile.OnItemClick.Hear(this, &EquipmentCustomizationController::OnItemClick);
  });
  View().scrollRect->SetVerticalPosition(1);
  // Looks for the item that is really worn, not the one last tried on.
  const TriedLoadout own = Worn();
  const auto worn = std::ranges::find_if(items, [&](const Item& item) { return own.Wears(item->Uid); });
  if (items.empty()) {
    // Without a selection, SwitchBottomButtons hides every action.
    selected = nullptr;
    return UpdateStates();
  }
  // If nothing in this list is worn, its first item is selected and thereby tried on. Opening
  // another universe therefore shows its first character at once.
  Select(worn == items.end() ? items.front() : *worn);
}

void EquipmentCustomizationController::Select(const Item& item) {
  selected = item;
  // The hint belongs to the item chosen before, not to this one.
  View().ownArmour->SetActive(false);
  if (part != Part::Characters) {
    tried->Wear(BodyPart(), item->Uid);
  } else if (!tried->Wears(item->Uid)) {
    // Remembers what the previous character wore, unless the catalogue no longer has this character.
    if (const auto before = ::Customization::CharacterOf(tried->look))
      kept->insert_or_assign(before->Uid, *tried);
    // The look of another character comes from the first of three sources that applies: the
    // equipped loadout, the look remembered for that character, or a new one built from the
    // character and the loadout tried so far. Selecting the character already being tried on
    // changes nothing, so its look stays.
    const auto last = kept->find(item->Uid);
    if (const TriedLoadout own = Worn(); own.Wears(item->Uid)) {
      tried = own;  // includes colours that have changed in the meantime
    } else {
      tried = last != kept->end()
                  ? last->second
                  : TriedLoadout(dynamic_cast<const CustomizationCharacter&>(*item), tried->loadout);
    }
  }
  ShowTried();
  // Moving the sliders may call SetTone. Without this flag, that would write the colours being
  // tried on into the equipped loadout.
  setsTones = true;
  // The sliders run from 0 to 100 and the factors from 0 to 1, so 0.35 is shown as 35. SetTone
  // converts back.
  View().HairSlider->SetValue(tried->look.HairColorFactor * 100);
  View().BeardSlider->SetValue(tried->look.BeardColorFactor * 100);
  setsTones = false;
  UpdateStates();
}

// Also called after each load of the profile, which resets the character's look. That happens, for example,
// when the player buys Golds for the selected item.
void EquipmentCustomizationController::ShowTried() {
  // A profile may be loaded before any tab has been opened, when there is nothing to show yet.
  if (tried) tried->ShowOn(*Customization);
}

void EquipmentCustomizationController::UpdateStates() {
  const TriedLoadout worn = Worn();
  for (const auto& tile : View().items.Shown()) {
    const Item& item = tile->DataItem;
    // The selection is compared by pointer. This works because `selected` is the same object that
    // FillItems gave to the row.
    tile->ShowState(worn.Wears(item->Uid), item == selected, IsLocked(*item));
  }
  for (const auto& tile : View().universes.Shown()) {
    const std::string& icon = tile->DataItem->UniverseIcon;
    // One visible character is enough to open a universe. ShowUniverse hides the figure by the
    // same rule.
    const auto isOpen = [&](const auto& one) { return one->Visible && one->UniverseIcon == icon; };
    tile->ShowState(false, icon == currentUniverse,
                    std::ranges::none_of(::Customization::CharacterData()->Characters, isOpen));
  }
  SwitchBottomButtons();
}

// --- actions for the selected item ---

void EquipmentCustomizationController::SwitchBottomButtons() {
  EquipmentCustomizationView& view = View();
  if (!selected) return view.ShowButton({});
  const Price price = PriceOf(*selected);
  // Ownership is checked before the level. An unowned item for 300 Credits offers its price even
  // to a player whose level is too low, while an owned or free item shows the required level
  // instead.
  if (!IsOwned(*selected)) {
    if (selected->InPack) return view.ShowButton(view.btnPacks);
    // Both texts can take the same amount, since at most one of the two buttons is visible.
    view.GetNowPrice->text = view.GetNowCreditsPrice->text = ToText(price.amount);
    const auto& buy = price.currency == CurrencyType::Gold ? view.btnGetNow : view.btnGetNowCredits;
    if (price.amount > 0) return view.ShowButton(&buy->Owner());
  }
  view.lockedText->SetParameters(selected->LevelToUnlock);
  if (LacksLevel(*selected)) return view.ShowButton(view.btnLocked);
  view.ShowButton(Worn().Wears(selected->Uid) ? view.btnReady : view.btnChoose);
}

void EquipmentCustomizationController::OnChooseBtn() {
  // Checked here as well because OnGetNowBtn calls this without going through the button.
  if (!selected || IsLocked(*selected)) return;
  // Must be measured before Store changes the equipped loadout. A drop from 0.4 to 0.3, for
  // example, shows the hint; an equal or higher ratio hides it.
  const float defence = Armor::GetDefenseRatio();
  tried->Store();
  View().ownArmour->SetActive(Armor::GetDefenseRatio() < defence);
  View()._loadOutController->UpdateCharacter();
  UpdateStates();
  AnalyticsManager::Instance()->TrackCharacterChanged();
}

// After the purchase, puts the item on if it is still selected.
void EquipmentCustomizationController::OnGetNowBtn() {
  if (!selected) return;
  const Price price = PriceOf(*selected);
  if (!CanPay(price.amount, "OnGetNowBtn()", price.currency)) return;
  // Remembers the item from the moment of the click, since the player may select another before
  // the answer comes. In that case, or if the page has closed, the character's look stays as it
  // is.
  const auto bought = [this, item = selected] {
    if (!ActiveAndEnabled()) return;
    selected == item ? OnChooseBtn() : UpdateStates();
  };
  PlayFabManager::Instance()->BuyItem(CatalogueId(*selected), price.Code(), price.amount,
                                      IfAlive(this, bought), Refused());
}

void EquipmentCustomizationController::OnPacksBtn() {
  if (selected) ShowPackWith(CatalogueId(*selected));
}

// --- colours ---

// Changes of colour apply immediately. Everything else is only tried on until the player chooses it.
void EquipmentCustomizationController::SetTone(float BaseCustomizationSet::* tone, float value) {
  if (setsTones || !tried) return;
  tried->look.*tone = value / 100;
  ShowTried();
  // Starts from the equipped look and changes just this colour, so that a hairstyle that is only
  // being tried on doesn't slip into the loadout. With the slider at 35, both looks get 0.35, but
  // the new hairstyle stays in `tried`.
  TriedLoadout worn = Worn();
  worn.look.*tone = value / 100;
  Own::Loadout()->CustomizationSet = JsonText(worn.look);
  StartTimer(kStoreTones, kRest, kRest, &EquipmentCustomizationController::StoreTones);
}

// Saves the colours soon after a change, because any load of the profile, for example after a purchase, would
// undo it.
void EquipmentCustomizationController::StoreTones() {
  // A running timer means that there is an unsaved colour. Otherwise this does nothing, so
  // _OnDisable can call it at any time.
  if (!TimerRuns(kStoreTones)) return;
  StopTimer(kStoreTones);
  // Stores the equipped look, not `tried`, which may contain items that the player hasn't chosen.
  Worn().Store();
}
void EquipmentCustomizationController::OnHairToneValueChanged(float value) {
  SetTone(&BaseCustomizationSet::HairColorFactor, value);
}
void EquipmentCustomizationController::OnBeardToneValueChanged(float value) {
  SetTone(&BaseCustomizationSet::BeardColorFactor, value);
}
