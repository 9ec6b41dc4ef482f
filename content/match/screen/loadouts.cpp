// The loadouts in the pause menu. From left to right: universes, weapons, the player's figure, armour, and
// what all of it is worth.
#include "content/match/screen/match_look.h"
#include "content/match/screen/pause.h"
#include "content/own_figure.h"
#include "content/supply_tile.h"
#include "game/account/catalogue/universes.h"
#include "game/account/character/customization.h"
#include "game/account/own.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/loadout/loadout_tile.h"
#include "game/menu/loadout/pause_loadouts.h"
#include "game/menu/loadout/universe_item.h"
#include "game/menu/loadout/universe_selector.h"
#include "game/widgets/character_view.h"
#include "game/widgets/item_widgets.h"
#include "game/widgets/toggle_button.h"

using namespace MatchLook;
using namespace PauseLoadouts;

namespace {

constexpr float kTop = 140, kGap = 24, kHeight = 755;  // top of all columns, their gap and height
// (755 - 24) / 2 = 365.5 for each tile.
constexpr float kTile = (kHeight - kGap) / 2;          // two fit into a column
constexpr float kEntry = 172, kPadding = 20;
// On a page 1920 wide, the weapons end at 280 + 380 = 660 and the armour starts at 1920 - 378 -
// 380 = 1162. The middle between them is 911, which is 49 left of the page's middle at 960.
constexpr float kFigureAt = -49;  // distance from the middle of the page: centred between weapons and armour
// For fading out and in together, so each takes 0.12 seconds.
constexpr float kSwitchSeconds = 0.24f;

// The inset of 8 leaves the plate behind the icon visible as a frame.
void AddIcon(SceneObject& parent, const Universe& universe) {
  const Place place = Place::Fill({.left = 8, .right = 8, .top = 8, .bottom = 8});
  Picture(parent, "Icon", place, universe.Picture()).With<PreviewIcon>();
}

// Adds a button for a universe. The selected one has a frame.
UniverseItem& AddUniverse(SceneObject& row, const Universe& universe) {
  SceneObject& entry = row.AddChild(universe.Name);
  auto& toggle = ToggleButton::Build(entry);
  Plate(entry, "Off", Place(), kNamePlate);
  Plate(entry, "On", Place(), Look::kAccent);
  AddIcon(entry, universe);
  Pieces::GiveSound(toggle);
  auto& item = entry.Add<UniverseItem>();
  item.universeName = universe.Name;
  return item;
}

// Connects the universes with the loadouts through two callbacks: the view asks `shown` which
// loadout to mark, and reports a choice through `choose`. Both hold a reference to the controller,
// which therefore has to live as long as the view.
EquipmentUniverseController& AddUniverses(SceneObject& browser, EquipmentLoadoutController& controller) {
  SceneObject& selector = browser.AddChild("Universes");
  PlaceOf(selector) = {Anchor::TopLeft, {48, -kTop}, {kEntry, kHeight}};
  auto& view = selector.Add<EquipmentUniverseView>();
  auto& universes = selector.Add<EquipmentUniverseController>();
  universes.SetView(view);
  view.shown = [&controller] {
    const int browsed = controller.CurrentLoadout();
    // A negative number means that no loadout is being browsed, so the one from the profile
    // counts. The profile has to be loaded by then.
    return browsed < 0 ? Own::Profile()->CurrentLoadout : browsed;
  };
  view.choose = [&controller](int id) { controller.UpdateLoadoutView(id, true); };
  view.multiUniverses = &selector.AddChild("Row");
  float top = 0;
  const auto all = LoadoutUniverses();
  for (const Universe& universe : all) {
    auto& item = AddUniverse(*view.multiUniverses, universe);
    PlaceOf(item.Owner()) = {Anchor::TopLeft, {0, -top}, {kEntry, kEntry}};
    universes.items.emplace_back(&item);
    // Entries start 172 + 12 = 184 apart. Four of them end at 3 * 184 + 172 = 724, within the
    // column of 755; a fifth would end at 908.
    top += kEntry + kGap / 2;
  }
  view.singleUniverse =
      &Plate(selector, "Single", {Anchor::TopLeft, {0, 0}, {kEntry, kEntry}}, Look::kAccent).Owner();
  // `all` must have at least one universe, because the first gives this plate its icon.
  AddIcon(*view.singleUniverse, all.front());
  // The plate covers the place of the first entry in the row, so it starts hidden.
  view.singleUniverse->SetActive(false);
  return universes;
}

// The level takes the 50 units left of the padding, and the star ends 2 units before it. The
// countdown stays unset here; AddTile adds it for items on trial only.
EquipmentLoadoutTile::EquipmentLoadoutTileStatus AddStatus(SceneObject& tile, const std::string& name) {
  SceneObject& status = tile.AddChild(name);
  Text& level = Caption(status, "Level", {Anchor::TopRight, {-kPadding, -12}, {50, 44}}, "", 34);
  Picture(status, "Star", {Anchor::TopRight, {-kPadding - 52, -18}, {30, 30}}, "Sprites/star", Look::kGold);
  level.color = Look::kGold;
  return {&status, &level, {}};
}

Ref<EquipmentLoadoutTile> AddTile(SceneObject& column, EquipmentLoadoutTile::Type type, bool isUpper) {
  // An edge of 1 ties the tile to the top of the column, 0 to the bottom. Two tiles of 365.5 then
  // leave the gap of 24 between them.
  const float edge = isUpper ? 1 : 0;
  const Place place{{0, edge}, {1, edge}, {0.5f, edge}, {0, 0}, {0, kTile}};
  SceneObject& plate = Plate(column, std::string(EnumName(type)), place, kNamePlate).Owner();
  auto& tile = plate.Add<EquipmentLoadoutTile>();
  tile.type = type;
  tile.previewIcon =
      &Picture(plate, "Picture", {Anchor::Top, {0, -16}, {270, 270}}, "Images_Items/image_empty");
  // The width is relative to the plate: 380 - 2 * 20 = 340.
  const Place name{{0, 0}, {1, 0}, {0, 0}, {kPadding, 16}, {-2 * kPadding, 76}};
  tile.itemName = &Caption(plate, "Name", name, "", kSmallest, Anchor::BottomLeft);
  tile.itemName->wraps = true;
  // Both statuses have level and star in the same place, so they should not be visible together.
  tile.defaultStatus = AddStatus(plate, "Own");
  tile.trialStatus = AddStatus(plate, "OnTrial");
  // It has to come after AddStatus, since it becomes a child of the status object and so appears
  // and disappears with it.
  tile.trialStatus.countdownText =
      &Caption(*tile.trialStatus.statusObject, "Left", {Anchor::TopLeft, {kPadding, -12}, {180, 44}}, "",
               kSmallest, Anchor::Left);
  Rarity(plate, "Rarity", {{0, 0}, {1, 0}, {0.5f, 0}, {0, 0}, {0, 6}});
  return &tile;
}

// Adds the player's figure. Dragging turns it.
void AddFigure(SceneObject& browser, EquipmentLoadoutController& controller) {
  auto& area = Child<CharacterSwipeForRotation>(browser, "Figure");
  // The area ends at 140 + 665 = 805 below the top, 4 above the character's name, which starts at
  // 809.
  area.place = {Anchor::Top, {kFigureAt, -kTop}, {480, kHeight - 90}};
  SceneObject& figure = area.Owner().AddChild("Model");
  SceneObject& body = figure.AddChild("Body");
  // Only the body is turned, by 150 degrees around the vertical axis. The controller gets the same
  // object as its characterTransform.
  body.SetLocalPose({0, 0, 0}, Euler(0, 150, 0));
  controller.previewCustomization = &AddOwnFigure(figure, body);
  controller.characterSwipeForRotation = &area;
  controller.characterTransform = &body;
}

Ref<EquipmentLoadoutCharacterTile> AddCharacter(SceneObject& browser,
                                                EquipmentUniverseController& universes) {
  SceneObject& object = browser.AddChild("Character");
  // Ends at the same height as the columns: 140 + 755 = 895 below the top.
  PlaceOf(object) = {Anchor::Top, {kFigureAt, -kTop - kHeight + 86}, {480, 86}};
  auto& tile = object.Add<EquipmentLoadoutCharacterTile>();
  tile.characterName =
      Localized(object, "Name", {Anchor::Top, {0, 0}, {480, 46}}, "", 36).Get<LocalizationTextUI>();
  Text& universe = Localized(object, "Universe", {Anchor::Bottom, {0, 0}, {480, 40}}, "");
  universe.color = Look::kFaintText;
  tile.universeTitle = universe.Get<LocalizationTextUI>();
  // The tile refers to the controller of the universes, so AddUniverses has to run before this.
  tile.universeController = &universes;
  return &tile;
}

Ref<EquipmentLoadoutConsumableTile> AddConsumable(SceneObject& state, ConsumableItemType type, float top,
                                                  Color color) {
  SceneObject& plate =
      Plate(state, std::string(EnumName(type)), {Anchor::Top, {0, -top}, {266, 180}}, color).Owner();
  return &FillSupplyTile(plate, type, 104);
}

// The key also names the objects, so it must differ between the ratings of a panel. With a top of
// 24, the label reaches from 24 to 64 and the number from 62 to 138.
Ref<Text> AddRating(SceneObject& panel, const std::string& key, float top) {
  Localized(panel, key, {Anchor::Top, {0, -top}, {266, 40}}, key).color = Look::kFaintText;
  return &Caption(panel, key + "Value", {Anchor::Top, {0, -top - 38}, {266, 76}}, "", 62);
}

// Adds the ratings, medikits and grenades. The latter two are buttons for buying more, if that is possible.
void AddWorth(SceneObject& browser, EquipmentLoadoutController& controller, EquipmentLoadoutView& view) {
  SceneObject& panel =
      Plate(browser, "Worth", {Anchor::TopRight, {-48, -kTop}, {306, kHeight}}, kNamePlate).Owner();
  controller.attackRatioText = AddRating(panel, "pause_attack", 24);
  controller.defenseRatioText = AddRating(panel, "pause_defence", 156);
  // Builds the same two tiles twice, in the same places: once as buttons and once as mere
  // displays. The view holds both states and has to show one at a time.
  for (const bool canBuy : {true, false}) {
    SceneObject& state = panel.AddChild(canBuy ? "Available" : "Unavailable");
    const Color color = canBuy ? Look::kButton : kNamePlate;
    const auto kits = AddConsumable(state, ConsumableItemType::MedKit, 320, color);
    const auto grenades = AddConsumable(state, ConsumableItemType::Grenade, 520, color);
    (canBuy ? view.medkitTile : view.unavailableMedkitTile) = kits;
    (canBuy ? view.ammoTile : view.unavailableAmmoTile) = grenades;
    (canBuy ? view.medikitsGrenadesAvailableState : view.medikitsGrenadesUnavailableState) = &state;
    // The tiles of the unavailable state get no button, so a click on them buys nothing.
    if (!canBuy) continue;
    With<Button>(kits->Owner()).OnClick.Add(&view, &EquipmentLoadoutView::OnEquipmentBtnMedikitClick);
    With<Button>(grenades->Owner()).OnClick.Add(&view, &EquipmentLoadoutView::OnEquipmentBtnGrenadeClick);
  }
  // Starts with the state that offers no purchase.
  view.medikitsGrenadesAvailableState->SetActive(false);
}

// Fades the tiles out, updates them, and fades them in again.
void AddSwitchMotion(SceneObject& browser, EquipmentLoadoutController& controller,
                     std::vector<Ref<CanvasGroup>> groups) {
  auto& animator = browser.Add<WidgetAnimator>();
  const auto show = [groups = std::move(groups)](float progress) {
    // Opacity goes from 1 to 0 and back: 1 at the start, 0.5 at a progress of 0.25, 0 at 0.5, and
    // 1 at the end.
    for (const auto& group : groups) group->opacity = std::abs(1 - 2 * progress);
  };
  // "Gone" comes at half the time, exactly when the opacity is 0, so the change of the tiles is
  // not seen. Moving it means changing the formula above as well.
  animator.Add("Switch", {.seconds = kSwitchSeconds, .show = show, .moments = {{0.5f, "Gone"}}});
  animator.At("Gone").Add(&controller, &EquipmentLoadoutController::UpdateTiles);
}

}

// View and controller come first, because the parts below are connected to them as they are built.
EquipmentLoadoutController& AddLoadouts(SceneObject& page) {
  SceneObject& browser = page.AddChild("Loadouts");
  browser.Add<CanvasGroup>();
  auto& view = browser.Add<EquipmentLoadoutView>();
  auto& controller = browser.Add<EquipmentLoadoutController>();
  controller.SetView(view);
  EquipmentUniverseController& universes = AddUniverses(browser, controller);

  using enum EquipmentLoadoutTile::Type;
  // Weapons and armour each get a group of their own, so that a switch fades them but leaves the
  // universes, the figure and the ratings visible.
  auto& weapons = Child<CanvasGroup>(browser, "Weapons");
  weapons.place = {Anchor::TopLeft, {280, -kTop}, {380, kHeight}};
  view.primaryWeaponTile = AddTile(weapons.Owner(), PrimaryWeapon, true);
  view.meleeTile = AddTile(weapons.Owner(), MeleeWeapon, false);
  AddFigure(browser, controller);
  view.characterTile = AddCharacter(browser, universes);
  auto& armour = Child<CanvasGroup>(browser, "Armour");
  armour.place = {Anchor::TopRight, {-378, -kTop}, {380, kHeight}};
  view.chestGearTile = AddTile(armour.Owner(), BodyArmor, true);
  view.legGearTile = AddTile(armour.Owner(), LegsArmor, false);
  AddWorth(browser, controller, view);

  Button& apply = PlainButton(browser, "btnApply", {Anchor::BottomLeft, {48, 24}, {420, kFinger}},
                              "pause_apply", Look::kGood);
  apply.OnClick.Add(&view, &EquipmentLoadoutView::OnLoadoutsBtnApplyClick);
  // Hidden at first. The view gets the whole object, so it can show the button when there is
  // something to apply.
  apply.Owner().SetActive(false);
  view.btnApply = &apply.Owner();
  AddSwitchMotion(browser, controller, {&weapons, &armour});
  return controller;
}
