// The shop's tabs that sell for real money: currencies, boosts and packs.
#include "content/economy/economy.h"
#include "content/menu/shop/look.h"
#include "content/menu/shop/tabs.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/paying/buy_controller.h"
#include "game/menu/shop/content_rows.h"
#include "game/menu/shop/free_offer.h"
#include "game/menu/shop/shop_tabs.h"
#include "game/widgets/item_widgets.h"

using namespace MenuLook;

namespace {

// The picture leaves 438 - 406 = 32 units of a pack's width, 16 on either side. BuildPack also
// puts it 16 below the top, so the margin is equal on three sides as long as both widths change
// together.
constexpr float kWide = Columns(2), kPack = 438, kPackPicture = 406;

// Gives a list its parent object and the template for its tiles. `Item` is deduced from `rows`
// alone, so the compiler also accepts a `build` that adds a different component from the one the
// list holds.
template <class Item>
void Fill(Rows<Item>& rows, const Ref<SceneObject>& row, void (*build)(SceneObject& tile)) {
  rows.row = std::make_shared<Template>(build);
  rows.content = row;
}

// Returns the text it was given, so that a call can enclose Localized and still continue with
// Get<LocalizationTextUI>.
Text& Wrapped(Text& text) {
  text.wraps = true;
  text.color = Look::kFaintText;
  return text;
}

// --- money ---

// Adds the offer of free Credits for watching a video, next to the tabs. Until it is available again, the
// remaining time is shown.
void AddFreeCredits(SceneObject& panel) {
  const Place place{Anchor::TopRight, {-kEdge, -kTop}, {kColumn, kFinger}};
  SceneObject& offer = panel.AddChild("AdFree");
  PlaceOf(offer) = place;
  auto& free = offer.Add<AdFreeCredits>();
  free.mark = "free_currency";
  free.credits = ReadRules().freeCredits;
  Button& button = TextButton(offer, "btnVideo", Place(), {}, Look::kGood);
  button.OnClick.Add(&free, &AdFreeCredits::OnBtnBuyClick);
  Picture(button.Owner(), "Coin", {Anchor::Left, {16, 0}, {56, 56}}, "Sprites/coin", kDark);
  // The coin ends at 16 + 56 = 72, so the text starts at 80, with 8 units between them.
  Text& text = Localized(button.Owner(), "Text", Place::Fill({.left = 80, .right = 8}), "store_free_credits",
                         32, Anchor::Left);
  text.color = kDark;
  text.shadow = Color::Clear;
  // Takes the amount from the component instead of reading the rules again, so the label cannot
  // differ from `free.credits`.
  text.With<LocalizationTextUI>().SetParameters(free.credits);
  free._enableObj = &button.Owner();
  // Gets the same place as the button. The component holds both objects, because they would cover
  // each other if they were active together.
  Image& waits = Plate(offer, "Waits", Place(), Look::kInset);
  free._disableObj = &waits.Owner();
  free._timer = &Words(waits.Owner(), "clock", "", Look::kGood);
}

}

// The row indices must stay below the count given to AddContentRows, which creates exactly that
// many: gold is in the upper row, credits in the lower.
void AddCurrencyTab(SceneObject& panel) {
  auto& tab = panel.Add<CurrencyTab>();
  const ContentRows& rows = AddContentRows(panel, 2);
  Fill(tab.golds, rows.Rows[0], BuildCurrencyItem);
  Fill(tab.credits, rows.Rows[1], BuildCurrencyItem);
  AddFreeCredits(panel);
  SayNoMoney(panel);
}

// --- boosts ---

namespace {

// Puts the number and the word below it at the same right edge. The number is 96 high and the word
// starts 100 lower: with a y of -110, the number reaches from 110 to 206 below the top, and the
// word starts at 210.
void AddHours(SceneObject& tile, BoostsItem& item, Vec2 position) {
  item._time = &Caption(tile, "Hours", {Anchor::TopRight, position, {180, 96}}, "", 88, Anchor::Right);
  Localized(tile, "Word", {Anchor::TopRight, {position.x, position.y - 100}, {180, 40}}, "store_hours",
            kSmallest, Anchor::Right)
      .color = Look::kFaintText;
}

void BuildBoost(SceneObject& tile) {
  MakeTile(tile, {kBroadTile, kTile});
  auto& item = tile.Add<BoostsItem>();
  item._image = &Picture(tile, "Picture", {Anchor::TopLeft, {24, -12}, {134, 134}}, "");
  AddHours(tile, item, {-28, 0});
  Text& name = Localized(tile, "Name", {Anchor::Top, {0, -148}, {kBroadTile - 24, 80}}, "", 32);
  name.wraps = true;
  item._title = name.Get<LocalizationTextUI>();
  item._buyController = &AddBuyButton(tile);
}

}

// The large card on the left is built by hand, but uses the same BoostsItem component as the small
// tiles. Only the card sets `_description`; the tiles from BuildBoost leave it unset.
void AddBoostsTab(SceneObject& panel) {
  auto& tab = panel.Add<BoostsTab>();
  SceneObject& pack = Plate(panel, "Pack", LeftArea(kWide, kBelowTabs)).Owner();
  auto& item = pack.Add<BoostsItem>();
  item._title = Localized(pack, "Name", {Anchor::Top, {0, -24}, {kWide - 40, 60}}, "", Look::kTitle)
                    .Get<LocalizationTextUI>();
  item._image = &Picture(pack, "Picture", {Anchor::TopLeft, {28, -120}, {340, 340}}, "");
  AddHours(pack, item, {-28, -110});
  item._description = Wrapped(Localized(pack, "Text", {Anchor::Top, {0, -500}, {kWide - 80, 90}}, "", 34))
                          .Get<LocalizationTextUI>();
  item._buyController = &AddBuyButton(pack);
  RarityLine(pack, 3);
  tab._boostsItemPack = &item;
  // Starts the rows one gap to the right of the card. As this is more than kEdge, AddContentRows
  // ends the scroll area there, and tiles don't slide across the card.
  const ContentRows& rows = AddContentRows(panel, 2, kEdge + kWide + Look::kGap);
  Fill(tab.ExpRow, rows.Rows[0], BuildBoost);
  Fill(tab.DmgRow, rows.Rows[1], BuildBoost);
  SayNoMoney(panel);
}

// --- packs ---

namespace {

// Lays a translucent strip over the lower end of the picture: it starts at 358 and is 64 high, so
// it ends at 422, exactly where the picture ends (16 + 406).
void AddMoney(SceneObject& tile, PacksItem& item) {
  SceneObject& money =
      Plate(tile, "Money", {Anchor::Top, {0, -358}, {kPackPicture, 64}}, Look::kInset.WithAlpha(0.8f))
          .Owner();
  // Each number starts 54 after its coin's left edge, which leaves 10 units after the 44 wide
  // coin. Gold's number reaches from 78 to 208, just before the second coin at 212; the credits
  // end at 396 of 406.
  const auto add = [&](const char* name, CurrencyType type, float left) {
    Coin(money, std::string(name) + "Coin", {Anchor::Left, {left, 0}, {44, 44}}, type);
    return Ref<Text>(&Caption(money, name, {Anchor::Left, {left + 54, 0}, {130, 56}}, "", 42, Anchor::Left));
  };
  item.golds = add("Golds", CurrencyType::Gold, 24);
  item.credits = add("Credits", CurrencyType::Credits, 212);
  // The item also holds the whole strip, so that coins and numbers can be switched together.
  item.money = &money;
}

// The height equals two rows and the gap between them, which is what AddContentRows gives to a row
// that is alone on its page. AddPacksTab must therefore ask for one row.
void BuildPack(SceneObject& tile) {
  MakeTile(tile, {kPack, 2 * kTile + Look::kGap});
  auto& item = tile.Add<PacksItem>();
  const Place picture{Anchor::Top, {0, -16}, {kPackPicture, kPackPicture}};
  item._image = &Picture(tile, "Picture", picture, "");
  AddMoney(tile, item);
  item._title =
      Localized(tile, "Name", {Anchor::Top, {0, -432}, {kPack - 24, 48}}, "", 38).Get<LocalizationTextUI>();
  item._desc = Wrapped(Localized(tile, "Text", {Anchor::Top, {0, -484}, {kPack - 40, 110}}, "", kSmallest,
                                 Anchor::Top))
                   .Get<LocalizationTextUI>();
  // The button covers the whole picture. If it covered only the corner, gamepad navigation would always jump
  // to the tabs above instead.
  Button& info = BareButton(tile, "btnInfo", picture);
  info.OnClick.Add(&item, &PacksItem::OnShowInfoClick);
  SceneObject& corner = Plate(info.Owner(), "Corner", {Anchor::TopRight, {0, 0}, {kFinger, kFinger}},
                              Look::kInset.WithAlpha(0.6f))
                            .Owner();
  Picture(corner, "Icon", {Anchor::Center, {0, 0}, {60, 60}}, "Sprites/info", Look::kText);
  item._buyController = &AddBuyButton(tile);
}

}

void AddPacksTab(SceneObject& panel) {
  auto& tab = panel.Add<PacksTab>();
  Fill(tab.packs, AddContentRows(panel, 1).Rows[0], BuildPack);
  SayNoMoney(panel);
}
