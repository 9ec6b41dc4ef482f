/*
 * Builds the tiles, buttons, rows and notes from which the shop's pages and popups are put
 * together. A tile builder calls MakeTile for the root, adds children, and stores references to
 * them in the tile's component, which can fill them later. AddBuyButton stacks eight inactive
 * states in one button and connects a view and a controller to them. AddContentRows creates empty
 * rows in one scroll area, and its callers attach templates to them.
 */
#include "content/menu/shop/look.h"

#include "engine/ui/deliberate.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/paying/buy_controller.h"
#include "game/menu/paying/currency_item.h"
#include "game/menu/shop/content_rows.h"
#include "services/store/store.h"

using namespace MenuLook;

namespace {

// Here `Look` is the type parameter and hides the `Look` that holds the colors, so colors have to
// come in as arguments. The state starts inactive and `Count` refers to its text, which the caller
// of AddLook never touches directly.
template <class Look = BuyButton>
Ref<Look> AddLook(SceneObject& button, const std::string& name, Color plate, const std::string& icon,
                  Color color = kDark) {
  SceneObject& object = Plate(button, name, Place(), plate).Owner();
  auto& look = object.Add<Look>();
  look.Count = &Words(object, icon, "", color);
  object.SetActive(false);
  return &look;
}

// Adds a state that consists of text, which may take two lines.
Ref<BuyButton> AddAnswer(SceneObject& button, const std::string& name) {
  // Has no icon, unlike the states from AddLook, so the text can use the full width except for 8
  // units at either side.
  SceneObject& object = Plate(button, name, Place(), Look::kInset).Owner();
  auto& look = object.Add<BuyButton>();
  look.Count = &Caption(object, "Text", Place::Fill({.left = 8, .right = 8}), "", kButtonText);
  look.Count->wraps = true;
  look.Count->color = Look::kFaintText;
  object.SetActive(false);
  return &look;
}

}

// The position stays zero, because the parent's layout arranges the tiles; only the size matters.
// The background lets the pointer through, so it doesn't take input meant for something else.
void MakeTile(SceneObject& tile, Vec2 size) {
  auto& plate = With<Image>(tile);
  plate.place = {Anchor::TopLeft, {0, 0}, size};
  plate.tint = Look::kCard;
  plate.catchesPointer = false;
}

std::pair<Ref<Image>, Ref<LocalizationTextUI>> AddPictureAndName(SceneObject& tile) {
  Image& picture = Picture(tile, "Picture", {Anchor::Top, {0, -10}, {140, 140}}, "");
  Text& name = Localized(tile, "Name", {Anchor::Top, {0, -145}, {kColumn - 16, 80}}, "", 32);
  name.wraps = true;
  return {&picture, &name.With<LocalizationTextUI>()};
}

// The object is inactive while it is assembled, and becomes active only when every state is set
// and the controller has its view. Keep this order, so that nothing that reacts to activation
// finds a half-built button.
BuyController& AddBuyButton(SceneObject& tile, const Place& place) {
  SceneObject& object = tile.AddChild("btnBuy");
  object.SetActive(false);
  auto& button = object.Add<Button>();
  button.place = place;
  GiveSound(button);
  button.With<Priced>();
  auto& view = object.Add<BuyView>();
  view.Button = &button;
  view.BtnPremium = AddLook(object, "Premium", Look::kGold, "coin");
  view.BtnCurrency = AddLook(object, "Currency", kSilver, "coin");
  view.BtnReal = AddLook(object, "Real", Look::kGood, "");
  view.BtnFree = AddLook(object, "Free", Look::kGood, "");
  view.BtnBought = AddAnswer(object, "Bought");
  view.BtnDisable = AddLook(object, "Disable", Look::kInset, "lock", Look::kFaintText);
  view.BtnTime = AddLook<TimeButton>(object, "Time", Look::kInset, "clock", Look::kGood);
  view.BtnPending = AddLook(object, "Pending", Look::kInset, "clock", Look::kFaintText);
  // One handler serves all eight states. The click goes to the view, not to the controller.
  button.OnClick.Add(&view, &BuyView::OnBuyBtnBuyClick);
  auto& controller = object.Add<BuyController>();
  controller.SetView(view);
  object.SetActive(true);
  return controller;
}

// Creates one scroll area for all rows. `Rows` gets exactly `count` entries from top to bottom, so
// a caller's index must be lower than `count`.
ContentRows& AddContentRows(SceneObject& page, int count, float left) {
  const bool isWhole = left <= kEdge;  // then the rows continue to the left edge of the screen, too
  auto& scroll = Child<ScrollView>(page, "Rows");
  scroll.place = Place::Fill({.left = isWhole ? 0 : left, .top = kBelowTabs, .bottom = kEdge});
  scroll.SetDirections(true, false);
  SceneObject& content = *scroll.content;
  auto& column = With<Column>(content);
  column.spacing = Look::kGap;
  // When the area begins at the screen's edge, the margin moves into the content: the first tile
  // still starts at kEdge, but can scroll out of view at the very edge. The right inset lets the
  // last tile come clear of the screen's edge.
  column.insets = {.left = isWhole ? kEdge : 0, .right = kEdge};
  With<FitToContent>(content).height = false;
  auto& rows = scroll.Owner().Add<ContentRows>();
  for (int i = 0; i < count; ++i) {
    SceneObject& row = content.AddChild("Row" + ToText(i));
    // The width is 0 because FitToContent sets it from the tiles; the height is fixed. A single
    // row gets 2 * kTile plus a gap, as much as two rows with their spacing.
    PlaceOf(row) = {Anchor::TopLeft, {0, 0}, {0, count == 1 ? 2 * kTile + Look::kGap : kTile}};
    row.Add<Row>().spacing = Look::kGap;
    row.Add<FitToContent>().height = false;
    rows.Rows.emplace_back(&row);
  }
  return rows;
}

// Stretches along the bottom with kEdge free at either side. `height` has to fit below whatever
// the page has at its bottom.
void SayNoMoney(SceneObject& page, float height) {
  const Place below{{0, 0}, {1, 0}, {0.5f, 0}, {0, 0}, {-2 * kEdge, height}};
  Text& text = Localized(page, "BottomDefault", below, Store::kPricesAreForShow);
  text.color = Look::kFaintText;
  text.wraps = true;
}

void BuildCurrencyItem(SceneObject& tile) {
  MakeTile(tile, {kColumn, kTile});
  auto& item = tile.Add<CurrencyItem>();
  item._image = &Picture(tile, "Picture", {Anchor::Top, {0, -12}, {160, 160}}, "");
  const Place amount{Anchor::Top, {0, -172}, {kColumn, 58}};
  // Both amounts have the same place, directly below the picture (12 + 160 = 172), and start
  // empty. They would overlap if one item filled both.
  item.GoldCount = &Caption(tile, "GoldCount", amount, "", 52);
  item.GoldCount->color = Look::kGold;
  item.CreditsCount = &Caption(tile, "CreditsCount", amount, "", 52);
  item.CreditsCount->color = kSilver;
  Image& badge = Plate(tile, "Bonus", {Anchor::TopLeft, {0, 0}, {204, 44}}, Look::kAccent);
  item.bonus = &badge.Owner();
  item._bonusCount = &Localized(badge.Owner(), "Text", Place(), "").With<LocalizationTextUI>();
  item.BuyController = &AddBuyButton(tile);
}
