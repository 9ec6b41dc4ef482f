// The store's first page: a weapon and the featured packs at the top, and buttons for the sections at the
// bottom.
#include "content/menu/shop/main_page.h"

#include "content/menu/shop/look.h"
#include "engine/ui/page_strip.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/equipment/gun_preview.h"
#include "game/menu/paying/buy_controller.h"
#include "game/menu/shop/in_focus.h"
#include "game/menu/shop/main_sale.h"
#include "game/menu/shop/store_main_page.h"

using namespace MenuLook;

namespace {

// The sections, the hints beside them and kUpper all use this height, so the upper cards shrink
// when it grows.
constexpr float kLow = 284;  // height of the sections
// Height of the top cards relative to the screen's height.
constexpr float kUpper = -kTop - kEdge - kLow - Look::kGap;
// Both the card and each page in its strip have this width, so that one page fills the card.
constexpr float kSaleWidth = Columns(3);

// --- the featured weapon ---

void AddInFocus(SceneObject& page, StoreMainPageController& store) {
  // The width is relative to the page: it leaves out both edges and four columns with their gaps,
  // three for the sale card and one for the counters. This card alone takes up the difference
  // between wide and narrow screens.
  SceneObject& card =
      Plate(page, "InFocus",
            {{0, 0}, {1, 1}, {0, 1}, {kEdge, -kTop}, {-2 * kEdge - 4 * (kColumn + Look::kGap), kUpper}})
          .Owner();
  auto& view = card.Add<InFocusView>();
  auto& controller = card.Add<InFocusController>();
  controller.SetView(view);
  view.Name = &Localized(card, "Name", {{0, 1}, {1, 1}, {0.5f, 1}, {0, -16}, {-40, 66}}, "", 50)
                   .With<LocalizationTextUI>();
  auto& drag = Child<DragWeaponPreview>(card, "Preview");
  // A higher area would show less of the weapon.
  drag.place = {{0, 0.5f}, {1, 0.5f}, {0.5f, 0.5f}, {0, 70}, {-20, 280}};
  view.DragWeaponPreview = &drag;
  // Whatever is put into the holder appears at twice its size, because children inherit its scale.
  SceneObject& holder = drag.Owner().AddChild("Holder");
  holder.SetLocalScale({2, 2, 2});
  view.PreviewContainer = &holder;
  Text& text = Localized(card, "Desc", {{0, 0}, {1, 0}, {0.5f, 0}, {0, 144}, {-60, 80}}, "", 32);
  text.wraps = true;
  text.color = Look::kFaintText;
  view.Desc = &text.With<LocalizationTextUI>();

  // This button, the one for crates and the buy button all lie at PricePlace(), the last one by
  // default. The view holds the first two as objects, so that it can switch them off as a whole
  // instead of letting them overlap.
  Button& pack = PlainButton(card, "btnGetInPack", PricePlace(), "store_see_pack");
  pack.OnClick.Add(&view, &InFocusView::OnGetInPackClick);
  view._btnGetInPack = &pack.Owner();
  Button& crates = PlainButton(card, "btnGetInCrates", PricePlace(), "store_see_crates");
  // Goes straight to the store with the tab as a fixed argument, while the button for packs asks
  // the view, which knows the weapon on show.
  crates.OnClick.Add(&store, &StoreMainPageController::ShowSection, ShopTab::Crates);
  view._btnGetInCrates = &crates.Owner();
  view._buyController = &AddBuyButton(card);
}

// --- featured packs ---

void BuildSalePage(SceneObject& page) {
  // The texts start at 514, which is 24 after the picture's right edge (20 + 470). Below each
  // other they take 26 to 130 for the title, 142 to 294 for the description and 300 to 356 for the
  // money.
  PlaceOf(page) = {Anchor::TopLeft, {0, 0}, {kSaleWidth, 400}};
  auto& item = page.Add<MainSaleItem>();
  item._image = &Ground(page, "Picture", {Anchor::TopLeft, {20, -20}, {470, 470}}, Color::White);
  Text& title = Localized(page, "Title", {Anchor::TopLeft, {514, -26}, {370, 104}}, "", 42, Anchor::TopLeft);
  title.wraps = true;
  item._title = &title.With<LocalizationTextUI>();
  Text& text =
      Localized(page, "Text", {Anchor::TopLeft, {514, -142}, {370, 152}}, "", kSmallest, Anchor::TopLeft);
  text.wraps = true;
  text.color = Look::kFaintText;
  item._desc = &text.With<LocalizationTextUI>();
  // Groups the amounts in one object, so that the item can switch the whole line. Gold's number
  // ends at 54 + 120 = 174, before the second coin at 184; the credits end at 238 + 128 = 366, the
  // group's width.
  SceneObject& money = page.AddChild("Money");
  PlaceOf(money) = {Anchor::TopLeft, {514, -300}, {366, 56}};
  Coin(money, "GoldCoin", {Anchor::Left, {0, 0}, {44, 44}}, CurrencyType::Gold);
  item._goldCount = &Caption(money, "Golds", {Anchor::Left, {54, 0}, {120, 56}}, "", 42, Anchor::Left);
  Coin(money, "CreditCoin", {Anchor::Left, {184, 0}, {44, 44}}, CurrencyType::Credits);
  item._creditsCount = &Caption(money, "Credits", {Anchor::Left, {238, 0}, {128, 56}}, "", 42, Anchor::Left);
  item.money = &money;
}

void BuildDot(SceneObject& dot) {
  PlaceOf(dot) = {Anchor::TopLeft, {0, 0}, {20, 20}};
  dot.Add<PaginatorItem>().look = &Picture(dot, "Look", Place(), "Sprites/circle");
}

// Stands one column and one gap away from the right edge, where AddCounters puts its column. The
// card, its view and its controller are created here, while pages and dots come from templates.
void AddSale(SceneObject& page, StoreMainPageController& store) {
  SceneObject& card =
      Plate(page, "Sale",
            {{1, 0}, {1, 1}, {1, 1}, {-kEdge - kColumn - Look::kGap, -kTop}, {kSaleWidth, kUpper}})
          .Owner();
  auto& view = card.Add<MainSaleView>();
  auto& controller = card.Add<MainSaleController>();
  controller.SetView(view);
  controller.storePage = &store;
  // kUpper is negative, so 1080 + kUpper is what remains of a screen 1080 units high after the
  // tabs, the edge, the sections and a gap.
  view.ScrollSnap = &Child<PageStrip>(card, "Strip");
  // The height of the highest card.
  view.ScrollSnap->place = {Anchor::Center, {0, 0}, {kSaleWidth, 1080 + kUpper}};
  view.page = std::make_shared<Template>(BuildSalePage);

  // Starts with no width and grows to the right with the number of dots. The height stays at 20,
  // the size of a dot.
  SceneObject& dots = card.AddChild("Dots");
  PlaceOf(dots) = {Anchor::BottomLeft, {40, 24}, {0, 20}};
  dots.Add<Row>().spacing = 12;
  dots.Add<FitToContent>().height = false;
  view.dots.row = std::make_shared<Template>(BuildDot);
  view.dots.content = &dots;

  // The buttons for buying, information and crates share this place, so changing it moves all
  // three. The view holds the last two as objects in order to switch them.
  const Place place{Anchor::BottomRight, {-20, 20}, {366, kFinger}};
  view.BuyController = &AddBuyButton(card, place);
  Button& info = BareButton(card, "btnInfo", place);
  info.OnClick.Add(&view, &MainSaleView::OnShowInfoClick);
  view.moreInfo = &info.Owner();
  Button& crates = PlainButton(card, "btnCrates", place, "store_see_crates");
  crates.OnClick.Add(&view, &MainSaleView::OnCratesClick);
  view.toCrates = &crates.Owner();
}

// --- what the player has for upgrades ---

DataItemInfo AddCounter(SceneObject& side, int number, const char* name, const char* picture) {
  // Splits the column into thirds from the top: number 0 reaches from 2/3 to 1, number 1 from 1/3
  // to 2/3, number 2 from 0 to 1/3. A number of 3 would fall below the column, so a fourth counter
  // needs a smaller share.
  const float share = 1.0f / 3, from = 1 - static_cast<float>(number + 1) * share;
  // Counters after the first start 8 lower and are 8 less high. The pivot is at the top, so the
  // lower edge stays in place and the 8 units become the gap to the counter above.
  SceneObject& tile =
      Plate(side, name,
            {{0, from}, {1, from + share}, {0.5f, 1}, {0, number ? -8.0f : 0.0f}, {0, number ? -8.0f : 0.0f}})
          .Owner();
  Picture(tile, "Picture", {Anchor::Left, {20, 0}, {110, 110}}, std::string("Images_Items/") + picture);
  DataItemInfo info;
  info.Text = &Caption(tile, "Count", {Anchor::Right, {-28, 0}, {130, 70}}, "0", 56, Anchor::Right);
  // Both lines are 6 units high and lie in the same place at the tile's lower edge, so only one
  // should be active at a time.
  const auto addLine = [&](const char* line, Color color) {
    return &Ground(tile, line, {{0, 0}, {1, 0}, {0.5f, 0}, {0, 0}, {0, 6}}, color).Owner();
  };
  info.Available = addLine("Available", Look::kGood);
  info.Unavailable = addLine("Unavailable", Look::kBad);
  return info;
}

// Uses the same top and height as the two cards, so that the three blocks line up. The number
// passed to AddCounter decides the position, not the order of the calls.
void AddCounters(SceneObject& page, StoreMainPageView& view) {
  SceneObject& side = page.AddChild("Counts");
  PlaceOf(side) = {{1, 0}, {1, 1}, {1, 1}, {-kEdge, -kTop}, {kColumn, kUpper}};
  view.parts = AddCounter(side, 0, "Parts", "image_parts");
  view.weaponKits = AddCounter(side, 1, "WeaponKits", "image_weapon_kit");
  view.armorKits = AddCounter(side, 2, "ArmorKits", "image_armor_kit");
}

// --- the sections ---

void AddSections(SceneObject& page, StoreMainPageView& view) {
  struct Section {
    ShopTab tab;
    const char *key, *picture;
  };
  // `key` is both the object's name and the text's key. The size is written out: with fewer than
  // five entries, the rest would have null pointers for key and picture, which the loop below
  // can't use.
  constexpr std::array<Section, 5> kSections{{{ShopTab::BlackMarket, "store_black_market", "image_blueprint"},
                                              {ShopTab::Currency, "store_currency", "item_gold_03"},
                                              {ShopTab::Boosts, "store_boosts", "image_boost_exp"},
                                              {ShopTab::Crates, "store_crates", "image_crate_weapon"},
                                              {ShopTab::Packs, "store_packs", "image_pack_luxury"}}};
  SceneObject& sections = page.AddChild("Sections");
  // Leaves the last column free for the hints, which have the same height.
  PlaceOf(sections) = {{0, 0}, {1, 0}, {0, 0}, {kEdge, kEdge}, {-2 * kEdge - kColumn - Look::kGap, kLow}};
  int number = 0;
  // Cell gets the index and the number of sections, so the buttons share the width evenly and
  // follow the array's order from 0 to 4.
  for (const Section& section : kSections) {
    Button& button =
        BareButton(sections, section.key, Cell(number++, std::ssize(kSections), Look::kGap, kLow));
    button.With<Image>().tint = kPlate;
    button.OnClick.Add(&view, &StoreMainPageView::OnBtnSectionClick, section.tab);
    SceneObject& tile = button.Owner();
    Picture(tile, "Picture", {Anchor::Top, {0, -18}, {150, 150}},
            std::string("Images_Items/") + section.picture);
    // The name's box starts 54 above the bottom, over the line for the time, which takes 12 to 52.
    // It does so in every tile, even though only the black market has a time, so that the names
    // line up.
    Localized(tile, "Name", {Anchor::Bottom, {0, 54}, {kColumn - 16, 48}}, section.key, 36);
    if (section.tab == ShopTab::BlackMarket) {
      view.TimeTextRemain = &Caption(tile, "Time", {Anchor::Bottom, {0, 12}, {kColumn - 16, 40}}, "", 34);
      view.TimeTextRemain->color = Look::kGold;
    }
  }
  // Both hints fill the same place beside the sections and are active after this. The view gets
  // both, because showing them together would put one over the other.
  const auto addHint = [&](const char* name, const char* key) {
    SceneObject& hint =
        Plate(page, name, {Anchor::BottomRight, {-kEdge, kEdge}, {kColumn, kLow}}, Look::kInset).Owner();
    Localized(hint, "Text", Place::Fill({.left = 20, .right = 20}), key, kSmallest).wraps = true;
    return &hint;
  };
  view.CareerHint = addHint("CareerHint", "store_career_hint");
  view.TournamentHint = addHint("TournamentHint", "store_cup_hint");
}

}

// Needs a controller that already has its view, because the page is the view's own object. The
// blocks don't depend on each other; they share only the measurements above.
void AddMainPage(StoreMainPageController& store) {
  StoreMainPageView& view = store.View();
  SceneObject& page = view.Owner();
  AddInFocus(page, store);
  AddSale(page, store);
  AddCounters(page, view);
  AddSections(page, view);
  SayNoMoney(page);
}
