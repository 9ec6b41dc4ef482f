/*
 * Builds the popup in which players choose a region. AddRegionChooser makes the card with its
 * grid, busy sign and button, and leaves references to them in the view. The rows aren't made
 * here: the view gets BuildRegion as a template, and the grid as the place for its rows. Each row
 * carries an ItemRegion whose three captions start empty.
 */
#include "game/menu/hub/region_chooser.h"

#include "content/menu/framed_plates.h"
#include "content/menu/menu_look.h"
#include "content/menu/region_chooser.h"
#include "engine/ui/grid.h"
#include "game/widgets/toggle_button.h"

using namespace MenuLook;

namespace {

// The 96 are the margins of 48 at both sides of the grid in AddRegionChooser, and three rows have
// two spaces between them. Whoever changes the card's width or margins must change this too.
constexpr float kBetween = 16, kRow = (Columns(5) - 96 - 2 * kBetween) / 3;  // three fit side by side

void BuildRegion(SceneObject& row) {
  PlaceOf(row) = {Anchor::TopLeft, {0, 0}, {kRow, kFinger}};
  auto& item = row.Add<ItemRegion>();
  auto& toggle = ToggleButton::Build(row);
  toggle.alwaysRefresh = true;  // the other rows are added later
  GiveSound(toggle);
  // Selection is only shown by the frame: the colours stand for the distance.
  AddFramedPlates(toggle, Look::kCard, Look::kCard, 6);
  // Code and ping share the upper line from opposite sides, and the title has the lower line to
  // itself.
  item.regionCode =
      &Caption(row, "regionCode", {Anchor::TopLeft, {20, -10}, {200, 44}}, "", 36, Anchor::Left);
  item.regionTitle = &Caption(row, "regionTitle", {Anchor::BottomLeft, {20, 10}, {kRow - 40, 40}}, "",
                              kSmallest, Anchor::Left);
  item.regionPing =
      &Caption(row, "regionPing", {Anchor::TopRight, {-20, -10}, {200, 44}}, "", 32, Anchor::Right);
}

}

PopupChangeRegionView& AddRegionChooser(SceneObject& popups) {
  const auto [view, card] = AddPopup<PopupChangeRegionView>(popups, {Columns(5), 830}, "region_title");
  view.main = &card.AddChild("main");
  // Leaves 490 of the card's height of 830 for the rows. The margin at the bottom keeps them off
  // the button.
  PlaceOf(*view.main) = Place::Fill({.left = 48, .right = 48, .top = 150, .bottom = 190});
  view.main->Add<Grid>().spacing = kBetween;
  view.regions.row = std::make_shared<Template>(BuildRegion);
  view.regions.content = view.main;
  view.loading = &Busy(card);
  view.changeButton = &PlainButton(card, "changeButton", {Anchor::Bottom, {0, 40}, {Columns(2), kFinger}},
                                   "region_change", Look::kAccent);
  view.changeButton->OnClick.Add(&view, &PopupChangeRegionView::OnChangeButtonClick);
  return view;
}
