// The shop's tab with crates: a free one, and those for Golds and Credits.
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

// The width of the free crate's area. The rows with the other crates start behind it, so they move
// when this changes.
constexpr float kWide = Columns(2);

// Builds a crate's tile. Its name and the blueprints that it can contain are next to the picture, the rest of
// its possible contents below.
void BuildCrate(SceneObject& tile) {
  // Name and blueprints start at 158: the inner margin of 16, the picture's width of 134, and a
  // space of 8.
  constexpr float kInside = 16, kBeside = 158;
  MakeTile(tile, {kBroadTile, kTile});
  auto& item = tile.Add<CrateItem>();
  item._image = &Picture(tile, "Picture", {Anchor::TopLeft, {kInside, -10}, {134, 134}}, "");
  Text& name =
      Localized(tile, "Name", {Anchor::TopLeft, {kBeside, -14}, {kBroadTile - kBeside - kInside, 80}}, "", 32,
                Anchor::TopLeft);
  name.wraps = true;
  item._title = &name.With<LocalizationTextUI>();
  // The number is a child of the icon, so hiding the icon through _blueprintItem hides both. It
  // starts at 54, which is 8 after the icon.
  Image& plans =
      Picture(tile, "Drop", {Anchor::TopLeft, {kBeside, -98}, {46, 46}}, "Images_Items/image_blueprint");
  item.blueprintCount =
      &Caption(plans.Owner(), "Count", {Anchor::Left, {54, 0}, {100, 46}}, "", 34, Anchor::Left);
  item._blueprintItem = &plans.Owner();
  Text& text = Localized(tile, "Text", {Anchor::Top, {0, -152}, {kBroadTile - 2 * kInside, 80}}, "",
                         kSmallest, Anchor::Top);
  text.wraps = true;
  text.color = Look::kFaintText;
  item._description = &text.With<LocalizationTextUI>();
  // Stands where the price would be, for crates that can't be bought yet.
  Text& soon = Localized(tile, "ComingSoon", PricePlace(), "store_coming_soon", 34);
  soon.color = Look::kFaintText;
  item.comingSoon = &soon.Owner();
  item._buyController = &AddBuyButton(tile);
  item.rarityView = &RarityLine(tile);
}

// Adds the free crate. Until the next one is available, a countdown replaces its button.
CrateItem& AddFreeCrate(SceneObject& panel) {
  // Unlike the tiles from BuildCrate, this one has no parts for blueprints, rarity or "coming
  // soon", so those fields of its CrateItem aren't set here.
  SceneObject& tile = Plate(panel, "Free", LeftArea(kWide, kBelowTabs)).Owner();
  auto& item = tile.Add<CrateItem>();
  item._title = &Localized(tile, "Name", {Anchor::Top, {0, -24}, {kWide - 40, 60}}, "", Look::kTitle)
                     .With<LocalizationTextUI>();
  item._image = &Picture(tile, "Picture", {Anchor::Top, {0, -96}, {400, 400}}, "");
  Text& text = Localized(tile, "Text", {Anchor::Top, {0, -500}, {kWide - 80, 90}}, "", 34);
  text.wraps = true;
  text.color = Look::kFaintText;
  item._description = &text.With<LocalizationTextUI>();

  auto& free = tile.Add<AdFreeCrate>();
  free.mark = "Crate_free_1";
  // Wraps the button in an object of its own, so that it can be switched off while the name,
  // picture and text stay visible.
  SceneObject& due = tile.AddChild("Due");
  PlaceOf(due) = Place();
  // Both components share one controller, so the crate's details and its availability concern the
  // same button.
  free.BuyController = item._buyController = &AddBuyButton(due);
  free._enableObj = &due;
  // Takes the place of the price while the countdown runs. _enableObj and _disableObj are the two
  // alternatives, and neither is hidden here.
  Image& waits = Plate(tile, "Waits", PricePlace(), Look::kInset);
  free._disableObj = &waits.Owner();
  free._timer = &Words(waits.Owner(), "clock", "", Look::kGood);
  return item;
}

}

void AddCratesTab(SceneObject& panel) {
  auto& tab = panel.Add<CratesTab>();
  tab.free = &AddFreeCrate(panel);
  // Asks for two rows, and the lines below rely on both of them. They begin one gap to the right
  // of the free crate.
  const ContentRows& rows = AddContentRows(panel, 2, kEdge + kWide + Look::kGap);
  // Both rows build their tiles from the same template and differ only in where these are put.
  tab.upper.row = tab.lower.row = std::make_shared<Template>(BuildCrate);
  tab.upper.content = rows.Rows[0];
  tab.lower.content = rows.Rows[1];
}
