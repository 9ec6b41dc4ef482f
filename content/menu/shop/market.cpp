// The black market: two rows of goods, and next to them the time until they change.
#include "content/menu/shop/look.h"
#include "content/menu/shop/tabs.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/parts/reward_item_data.h"
#include "game/menu/paying/buy_controller.h"
#include "game/menu/shop/black_market.h"
#include "game/menu/shop/shop.h"
#include "game/widgets/item_widgets.h"

using namespace MenuLook;

namespace {

// One tile has two components: RewardItemData holds the pictures and texts, BlackMarketItem the
// buy button. The link in `item.look` is how the second reaches the first.
void BuildGood(SceneObject& tile) {
  MakeTile(tile, {kColumn, kTile});
  auto& item = tile.Add<BlackMarketItem>();
  auto& look = tile.Add<RewardItemData>();
  // Unpacks the pair straight into the two fields, so their types must match what
  // AddPictureAndName returns.
  std::tie(look.Image, look.Title) = AddPictureAndName(tile);
  look.ImageBlueprint =
      &Picture(tile, "Plans", {Anchor::TopLeft, {10, -10}, {60, 60}}, "Images_Items/image_blueprint");
  look.ImageUniverse = &Picture(tile, "Universe", {Anchor::TopRight, {-10, -10}, {60, 60}}, "");
  look._count = &Caption(tile, "Count", {Anchor::TopRight, {-14, -100}, {100, 48}}, "", 38, Anchor::Right);
  look.RarityView = &RarityLine(tile);
  item.look = &look;
  item._buyController = &AddBuyButton(tile);
}

// Fills what remains to the right of the four columns of goods. The plate stretches with the
// screen, but its texts have fixed widths based on two columns.
void AddSide(SceneObject& panel, BlackMarketView& view) {
  const float wide = Columns(2);
  SceneObject& side =
      Plate(
          panel, "BottomBlackMarket",
          Place::Fill(
              {.left = kEdge + Columns(4) + Look::kGap, .right = kEdge, .top = kBelowTabs, .bottom = kEdge}))
          .Owner();
  view.containerName = &Localized(side, "Title", {Anchor::Top, {0, -36}, {wide - 40, 64}}, "", Look::kTitle)
                            .With<LocalizationTextUI>();
  Localized(side, "Word", {Anchor::Top, {0, -150}, {wide - 40, 44}}, "market_gone_in", 34).color =
      Look::kFaintText;
  view.TimeTextRemain = &Caption(side, "Time", {Anchor::Top, {0, -196}, {wide - 20, 120}}, "", 108);
  view.TimeTextRemain->color = Look::kGold;
  // Stands above both buttons with 20 units between all of them: refresh starts at 20, the video
  // at 40 + kFinger and this text at 60 + 2 * kFinger.
  Localized(side, "New", {Anchor::Bottom, {0, 2 * kFinger + 60}, {wide - 40, 44}}, "market_other_goods", 34)
      .color = Look::kFaintText;
  const auto across = [](float y) { return Place{{0, 0}, {1, 0}, {0.5f, 0}, {0, y}, {-40, kFinger}}; };
  Button& video = PlainButton(side, "btnFree", across(40 + kFinger), "buy_video", Look::kGood);
  video.Child<Text>("Label").color = kDark;
  video.OnClick.Add(&view, &BlackMarketView::OnBlackMarketAdsClick);
  view.BtnFreeUnlock = &video.Owner();
  // The price starts empty; the view keeps the button and its price text separately.
  view.btnRefresh = &PriceButton(side, "btnRefresh", across(20), CurrencyType::Gold, "");
  view.refreshPrice = &PriceOf(*view.btnRefresh);
  view.btnRefresh->OnClick.Add(&view, &BlackMarketView::OnBlackMarketRefreshClick);
}

}

// The controller gets its view first and is then registered with the shop. Panel, view and
// controller belong to the same object.
void AddBlackMarketTab(SceneObject& panel, ShopView& shop) {
  auto& view = panel.Add<BlackMarketView>();
  auto& controller = panel.Add<BlackMarketController>();
  controller.SetView(view);
  shop._blackMarketController = &controller;
  // Both rows share this one template, as their goods look the same.
  const auto row = std::make_shared<Template>(BuildGood);
  for (int i = 0; i < 2; ++i) {
    SceneObject& line = panel.AddChild("Line" + ToText(i));
    // Row 0 starts right below the tabs, row 1 lower by a tile and a gap. The width is fixed at
    // four columns and nothing scrolls, so a fifth tile wouldn't fit.
    PlaceOf(line) = {Anchor::TopLeft,
                     {kEdge, -kBelowTabs - static_cast<float>(i) * (kTile + Look::kGap)},
                     {Columns(4), kTile}};
    line.Add<Row>().spacing = Look::kGap;
    view.lines.push_back({});
    view.lines.back().row = row;
    view.lines.back().content = &line;
  }
  AddSide(panel, view);
}
