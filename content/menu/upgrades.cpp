// Popups for upgrading an item, for showing the result, and for buying supplies.
#include "content/menu/upgrades.h"

#include "content/menu/equipment/parts.h"
#include "content/menu/menu.h"
#include "engine/ui/deliberate.h"
#include "engine/ui/layout.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/equipment/gear.h"
#include "game/menu/upgrades/get_more_popups.h"
#include "game/menu/upgrades/upgrade_popups.h"
#include "game/widgets/item_widgets.h"

using namespace MenuLook;

namespace {

constexpr float kInside = 48;
constexpr float kWidth = Columns(3);
// Two halves and the gap between them fill the card's width less its margins: 48 + kHalf + gap +
// kHalf + 48 = kWidth.
constexpr float kHalf = (kWidth - 2 * kInside - Look::kGap) / 2;
// Offsets count from the anchored corner, so the right button needs a negative x to get the same
// margin as the left one.
const Place kLeftButton{Anchor::BottomLeft, {kInside, 40}, {kHalf, kFinger}};
const Place kRightButton{Anchor::BottomRight, {-kInside, 40}, {kHalf, kFinger}};
constexpr float kOfferHeight = kFinger + 56;  // a price and the text above it

// Returns the text it was given, so that it can wrap a call that creates one.
Text& Faint(Text& text) {
  text.color = Look::kFaintText;
  return text;
}

// --- starting an upgrade ---

UpgradeNeed AddNeed(SceneObject& card, const char* picture, const char* key, float top,
                    bool hasTotal = true) {
  // Here top is the distance down from the card's upper edge, and it is negated because y grows
  // upwards. The picture, name, count, bar and total are all placed from it, so changing top moves
  // the whole row.
  Picture(card, key, {Anchor::TopLeft, {kInside, -top}, {80, 80}}, picture);
  Beside(card, std::string(key) + "Name", {Anchor::TopLeft, {156, -top}, {330, 44}}, key, 34);
  UpgradeNeed need;
  need.count = &Caption(card, std::string(key) + "Count", {Anchor::TopRight, {-kInside, -top}, {200, 44}}, "",
                        38, Anchor::Right);
  // The bar stretches with the card. Its width is the card's less 204, and its middle is moved 54
  // to the right, so it starts at 102 + 54 = 156, where the name starts, and ends 102 - 54 = 48
  // before the right edge, which is kInside. Change both numbers together to keep these edges.
  need.bar = &Bar(card, std::string(key) + "Bar", {{0, 1}, {1, 1}, {0.5f, 1}, {54, -top - 56}, {-204, 14}});
  // Without a total, need.total stays as UpgradeNeed creates it, so check it before using a need
  // made this way.
  if (hasTotal)
    need.total =
        Faint(Localized(card, std::string(key) + "Total", {Anchor::TopRight, {-256, -top}, {170, 44}},
                        "upgrade_in_stock", kSmallest, Anchor::Right))
            .Get<LocalizationTextUI>();
  return need;
}

// Puts a clock and a row of two texts above the buttons. Each text is as wide as its words and the
// row as wide as both, so the minutes follow the hours at a distance of 12 however long the hours
// get.
template <class Gear>
void AddTime(SceneObject& card, UpgradePopupView<Gear>& view) {
  Picture(card, "Clock", {Anchor::BottomLeft, {kInside, 182}, {44, 44}}, "Sprites/clock", Look::kFaintText);
  SceneObject& time = card.AddChild("Time");
  PlaceOf(time) = {Anchor::BottomLeft, {108, 182}, {0, 44}};
  time.Add<Row>().spacing = 12;
  time.Add<FitToContent>().height = false;
  const auto addPart = [&](const char* name, const char* key) {
    Text& text = Localized(time, name, {Anchor::TopLeft, {0, 0}, {0, 44}}, key, 34, Anchor::Left);
    text.With<FitToContent>().height = false;
    return text.Get<LocalizationTextUI>();
  };
  view.TimeText_H = addPart("Hours", "upgrade_hours");
  view.TimeText_M = addPart("Minutes", "upgrade_minutes");
}

// Builds the popup for either kind of gear. Weapons have one more need, the mastery, so their card
// is 780 high instead of 670: the difference of 110 is the distance between two rows.
template <class Gear>
void AddUpgrade(SceneObject& popups) {
  constexpr bool isWeapon = std::is_same_v<Gear, WeaponGear>;
  const auto [view, card] =
      AddPopup<UpgradePopupView<Gear>>(popups, {kWidth, isWeapon ? 780 : 670}, "upgrade_title");
  // The capture makes an ordinary reference to the card, because card is a structured binding,
  // which not every compiler lets a lambda capture by name.
  const auto addLevel = [&, &card = card](const char* name, const char* key, float left, Color color) {
    Text& text = Beside(card, name, {Anchor::TopLeft, {left, -128}, {200, 60}}, key, 42);
    text.color = color;
    return text.Get<LocalizationTextUI>();
  };
  view.CurrentUpgradeLevel = addLevel("CurrentUpgradeLevel", "upgrade_level", kInside, Look::kText);
  Picture(card, "Arrow", {Anchor::TopLeft, {256, -136}, {44, 44}}, "Sprites/arrow_right", Look::kFaintText);
  view.NextUpgradeLevel = addLevel("NextUpgradeLevel", "upgrade_level", 316, Look::kGold);
  view.RatioDiffValue = &Caption(card, "RatioDiffValue", {Anchor::TopRight, {-kInside, -128}, {300, 60}}, "",
                                 48, Anchor::Right);
  view.RatioDiffValue->color = Look::kGood;

  float top = 230;
  // The exchange hands the old top to this row and moves top down for the following ones. For a
  // weapon the mastery is at 230, the kits at 340 and the parts at 450; for armor the kits are at
  // 230 and the parts at 340.
  if (isWeapon)
    view.Mastery = AddNeed(card, "Sprites/star", "equipment_skill", std::exchange(top, top + 110), false);
  view.Sets = isWeapon ? AddNeed(card, "Images_Items/image_weapon_kit", "upgrade_weapon_kits", top)
                       : AddNeed(card, "Images_Items/image_armor_kit", "upgrade_armor_kits", top);
  view.Details = AddNeed(card, "Images_Items/image_parts", "upgrade_parts", top + 110);
  AddTime(card, view);

  // Stretches from margin to margin at the height of the two half-width buttons, so it covers the
  // same strip and must not be visible together with them.
  const Place wide{{0, 0}, {1, 0}, {0.5f, 0}, {0, 40}, {-2 * kInside, kFinger}};
  view.UpgradeButton = &PlainButton(card, "UpgradeButton", wide, "upgrade_begin", Look::kAccent);
  With<Priced>(view.UpgradeButton->Owner());  // it costs kits and parts
  view.UpgradeButton->OnClick.Add(&view, &UpgradePopupView<Gear>::OnUpgradeButtonClick);
  view.UpgradeButton->Owner().SetActive(false);  // replaces the next two once nothing is missing
  view.FindMoreButton = &PlainButton(card, "FindMoreButton", kLeftButton, "upgrade_find_more");
  view.FindMoreButton->OnClick.Add(&view, &UpgradePopupView<Gear>::OnFindMoreButtonClick);
  // The view gets the button and the price on it separately, so it can change the amount without
  // searching for the text.
  const auto now = NamedPrice(card, "UpgradeNowButton", kRightButton, CurrencyType::Gold, "upgrade_now");
  view.UpgradeNowButton = &now.button;
  view.UpgradeNowButton->OnClick.Add(&view, &UpgradePopupView<Gear>::OnUpgradeNowButtonClick);
  view.UpgradeNowButtonPrice = &now.price;
}

// --- the result ---

// Adds the popup for a finished upgrade. It shows the new rating, and a second value next to it.
template <class Popup>
void AddResult(SceneObject& popups, const char* titleKey, const char* secondKey,
               Ref<Text> Popup::* secondRatio) {
  // Popup is a template parameter, so view's fields are set by name and both popups must have the
  // same ones. What differs between them comes in as arguments.
  auto& view = AddMoment<Popup>(popups);
  SceneObject& popup = view.Owner();
  Localized(popup, "Title", {Anchor::Top, {0, -30}, {1400, 80}}, titleKey, Look::kTitle).color = Look::kGold;
  view.itemName =
      Localized(popup, "itemName", {Anchor::Top, {0, -106}, {1400, 90}}, "", 72).Get<LocalizationTextUI>();

  view.container = &Child<Widget>(popup, "container");
  view.container->place = {Anchor::Center, {-420, 70}, {350, 350}};
  view.container->catchesPointer = false;
  // The type of view depends on Popup, so the word template is needed for the compiler to read
  // With as a member template.
  view.previewIcon =
      &Ground(view.container->Owner(), "previewIcon", Place(), Color::White).template With<PreviewIcon>();
  view.rarityView = &Rarity(popup, "rarityView", {Anchor::Center, {0, -150}, {500, 8}});

  Text& level = Localized(popup, "currentLevel", {Anchor::Center, {0, -196}, {600, 60}}, "upgrade_level", 42);
  level.color = Look::kGold;
  view.currentLevel = level.Get<LocalizationTextUI>();
  const auto addTitle = [&](const char* name, const char* key) {
    return &Faint(Localized(popup, name, {Anchor::Center, {-220, -254}, {420, 44}}, key, 34)).Owner();
  };
  // Both titles occupy the same place above the one rating, so they overlap if both are active.
  view.attackTitle = addTitle("attackTitle", "upgrade_attack");
  view.defenseTitle = addTitle("defenseTitle", "upgrade_defense");
  view.currentRatio = &Caption(popup, "currentRatio", {Anchor::Center, {-220, -314}, {420, 80}}, "", 66);
  Faint(Localized(popup, "SecondTitle", {Anchor::Center, {220, -254}, {420, 44}}, secondKey, 34));
  Text& second = Caption(popup, "SecondRatio", {Anchor::Center, {220, -314}, {420, 80}}, "", 66);
  second.color = Look::kGood;
  // Stores the text in the field that the caller has chosen, for example benefitRatio for an
  // upgrade and maxRatio for an assembled item.
  view.*secondRatio = &second;
  PlainButton(popup, "btnClose", {Anchor::Bottom, {0, kEdge}, {Columns(2), kFinger}}, "level_go_on",
              Look::kAccent)
      .OnClick.Add(&view, &PopupView::Close);
}

// --- supplies ---

template <class Popup>
void AddGetMore(SceneObject& popups, ConsumableItemType type, const char* titleKey, const char* picture) {
  const auto [view, card] = AddPopup<Popup>(popups, {kWidth, 620}, titleKey);
  view.type = type;
  Picture(card, "Picture", {Anchor::TopLeft, {kInside, -150}, {240, 240}}, picture);
  // The two states share this place, so they are alternatives: the faint one for supplies in
  // stock, the red-flagged one for none.
  const Place state{Anchor::TopLeft, {330, -170}, {500, 44}};
  view.activeState = &Faint(Beside(card, "activeState", state, "supplies_have", 34)).Owner();
  view.emptyState = &Beside(card, "emptyState", state, "supplies_none", 34).Owner();
  view.emptyState->template Get<Text>()->color = Look::kBad;
  view.amountText =
      &Caption(card, "amountText", {Anchor::TopLeft, {330, -214}, {300, 100}}, "", 92, Anchor::Left);

  // Both lines stand in the same place, so one at a time should be active. The order matters for
  // whoever reads slots: index 0 holds the line for one place, index 1 the line for two.
  for (const int count : {1, 2}) {
    Text& text = Beside(card, "Places" + ToText(count), {Anchor::TopLeft, {330, -330}, {520, 44}},
                        "supplies_per_life", 34);
    Faint(text).With<LocalizationTextUI>().SetParameters(count);
    view.slots.emplace_back(&text.Owner());
  }
  SceneObject& offers = card.AddChild("Offers");  // a single offer is in the middle
  // The offers determine the width. Two of them take 2 * kHalf plus the gap, which is exactly the
  // card's width between its margins.
  PlaceOf(offers) = {Anchor::Bottom, {0, 40}, {0, kOfferHeight}};
  offers.Add<Row>().spacing = Look::kGap;
  offers.Add<FitToContent>().height = false;
  // Returns the button and not the offer around it. The code below reaches the offer through the
  // button's parent, so the button has to stay a direct child of it.
  const auto addOffer = [&offers](const char* name, const char* button) -> Button& {
    SceneObject& offer = offers.AddChild(name);
    PlaceOf(offer) = {Anchor::TopLeft, {0, 0}, {kHalf, kOfferHeight}};
    return PriceButton(offer, button, {Anchor::Bottom, {0, 0}, {kHalf, kFinger}}, CurrencyType::Gold, "");
  };
  const Place above{Anchor::Top, {0, 0}, {kHalf, 44}};
  view.btnGetMore = &addOffer("Pack", "btnGetMore");
  view.btnGetMore->OnClick.Add(&view, &PopupGetMoreConsumablesView::OnGetMoreButtonClick);
  view.priceText = &PriceOf(*view.btnGetMore);
  // The amount belongs to the offer, not to the button, so it stands above the price and
  // disappears together with the offer.
  view.priceAmountText = &Caption(*view.btnGetMore->Owner().Parent(), "priceAmountText", above, "", 38);
  view.btnAddSecondSlot = &addOffer("SecondSlot", "btnAddSecondSlot");
  view.btnAddSecondSlot->OnClick.Add(&view, &PopupGetMoreConsumablesView::OnGetMoreSlotsButtonClick);
  view.slotPriceText = &PriceOf(*view.btnAddSecondSlot);
  // The view gets the whole offer here, so that hiding it removes the button and its text in one
  // step and leaves the row to the other offer.
  view.secondSlot = view.btnAddSecondSlot->Owner().Parent();
  Faint(Localized(*view.secondSlot, "Text", above, "supplies_second_place", 34));
}

// Experience has no price here: the popup has a text and a single button, which hands over to the
// view's OnBattlesButtonClick.
void AddGetMoreExperience(SceneObject& popups) {
  const auto [view, card] = AddPopup<PopupGetMoreExperienceView>(popups, {kWidth, 420}, "experience_title");
  Text& text = Localized(card, "Text", {Anchor::TopLeft, {kInside, -130}, {kWidth - 2 * kInside, 110}},
                         "experience_text", 34, Anchor::TopLeft);
  // The text has a fixed width, unlike the ones fitted to their content, so a long translation has
  // to continue on the next line.
  text.wraps = true;
  PlainButton(card, "btnBattles", {Anchor::Bottom, {0, 40}, {kWidth - 2 * kInside, kFinger}},
              "experience_fight", Look::kAccent)
      .OnClick.Add(&view, &PopupGetMoreExperienceView::OnBattlesButtonClick);
}

}

void AddSupplies(SceneObject& popups) {
  AddGetMore<PopupGetMoreAmmoView>(popups, ConsumableItemType::Grenade, "supplies_grenades",
                                   "Images_Items/image_grenade");
  AddGetMore<PopupGetMoreMedikitsView>(popups, ConsumableItemType::MedKit, "supplies_medikits",
                                       "Images_Items/image_medikit");
}

void FillUpgrades(const Menu& menu) {
  AddUpgrade<WeaponGear>(menu.popups);
  AddUpgrade<ArmorGear>(menu.popups);
  // The member pointer picks the field and the popup's type as well, since Popup is deduced from
  // it. The deduced type is the class that declares the field, so moving the field to a base class
  // would create a popup of that base.
  AddResult(menu.popups, "upgrade_done", "upgrade_benefit", &PopupNewUpgradeLevelView::benefitRatio);
  AddResult(menu.popups, "upgrade_built", "upgrade_most", &PopupItemAssembledView::maxRatio);
  AddSupplies(menu.popups);
  AddGetMoreExperience(menu.popups);
}
