/*
 * Builds the skins card: a scrolling grid of tiles, the selected skin's name, and below it one
 * spot for the action or note that applies. AddSkins creates no tiles itself; it gives the view a
 * template that runs BuildSkin for a row. The view receives references to all the widgets first,
 * and the controller gets the finished view last.
 */
#include "game/menu/equipment/skins.h"
#include "content/menu/equipment/parts.h"
#include "content/menu/framed_plates.h"
#include "engine/ui/grid.h"
#include "engine/ui/scroll_view.h"
#include "game/framework/texts/localization_text.h"
#include "game/widgets/item_widgets.h"
#include "game/widgets/toggle_button.h"

using namespace MenuLook;

namespace {

constexpr float kMargin = 20, kBetween = 14;
// The 3 has to match grid.columns below. Margins and gaps take 40 + 28 = 68 of the width, and the
// tiles share the rest.
constexpr float kSkin = (Columns(2) - 2 * kMargin - 2 * kBetween) / 3;  // three fit side by side
constexpr float kName = 50;
const Place kLowest{{0, 0}, {1, 0}, {0.5f, 0}, {0, kMargin}, {-56, kFinger}};
const Place kAboveLowest{{0, 0}, {1, 0}, {0.5f, 0}, {0, kMargin + kFinger}, {-56, kName}};

void BuildSkin(SceneObject& tile) {
  auto& toggle = ToggleButton::Build(tile);
  toggle.place = {Anchor::TopLeft, {0, 0}, {kSkin, kSkin + 20}};
  toggle.alwaysRefresh = true;
  GiveSound(toggle);
  AddFramedPlates(toggle, Look::kCard, Look::kCard);
  Picture(tile, "Picture", {Anchor::Center, {0, 0}, {kSkin - 24, kSkin - 24}}, "").With<PreviewIcon>();
  auto& item = tile.Add<SkinItem>();
  // Tick and lock use the same corner, so a tile should show one of them at most.
  const Place sign{Anchor::BottomRight, {-8, 8}, {48, 48}};
  item.readyTick = &Picture(tile, "Tick", sign, "Sprites/check", Look::kGood).Owner();
  item.locked = &Picture(tile, "Lock", sign, "Sprites/lock", Look::kText).Owner();
}

}

EquipmentSkinsController& AddSkins(SceneObject& part) {
  auto& view = part.Add<EquipmentSkinsView>();
  auto& list = Child<ScrollView>(part, "List");
  // The bottom inset adds up to the upper edge of kAboveLowest, so the list ends exactly where the
  // name begins.
  list.place =
      Place::Fill({.left = kMargin, .right = kMargin, .top = kMargin, .bottom = kMargin + kFinger + kName});
  auto& grid = list.content->Add<Grid>();
  grid.columns = 3, grid.spacing = kBetween;
  list.content->Add<FitToContent>().width = false;
  view.scrollRect = &list;
  view.skins.row = std::make_shared<Template>(BuildSkin);
  view.skins.content = list.content;

  view.skinName = Localized(part, "Name", kAboveLowest, "").Get<LocalizationTextUI>();
  // From here on, three more buttons and two notes follow the same pattern: all lie at kLowest,
  // and the view gets a reference to each so that it can show a single one.
  Button& apply = PlainButton(part, "btnApply", kLowest, "equipment_put_on", Look::kAccent);
  apply.OnClick.Add(&view, &EquipmentSkinsView::OnBtnApplyClick);
  view.btnApply = &apply.Owner();
  Button& unlock = PriceButton(part, "btnUnlock", kLowest, CurrencyType::Gold, "");
  unlock.OnClick.Add(&view, &EquipmentSkinsView::OnBtnUnlockClick);
  view.btnUnlock = &unlock.Owner();
  view.UnlockPrice = &PriceOf(unlock);
  view.btnApplied = &AddNote(part, "btnApplied", kLowest, "Sprites/check", Look::kGood, "equipment_is_on");
  Button& pack = PlainButton(part, "btnGetInPack", kLowest, "equipment_get_pack");
  pack.OnClick.Add(&view, &EquipmentSkinsView::OnBtnGetInPackClick);
  view.btnGetInPack = &pack.Owner();
  view.tournamentSkinHint =
      &AddNote(part, "Prize", kLowest, "Sprites/trophy", Look::kGold, "equipment_prize");

  auto& controller = part.Add<EquipmentSkinsController>();
  controller.SetView(view);
  return controller;
}
