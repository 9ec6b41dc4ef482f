// The loadout page, in six columns: universes, weapons, the player's figure (two columns), armour, and what
// all of it is worth.
#include "content/menu/equipment/hub.h"

#include "content/menu/framed_plates.h"
#include "content/menu/menu.h"
#include "content/supply_tile.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/widget_animator.h"
#include "game/account/catalogue/universes.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/hub/main_scene_connection.h"
#include "game/menu/loadout/boost_tile.h"
#include "game/menu/loadout/loadout_hub.h"
#include "game/menu/loadout/loadout_tile.h"
#include "game/menu/loadout/universe_item.h"
#include "game/menu/loadout/universe_selector.h"
#include "game/menu/parts/preview_switcher.h"
#include "game/menu/shell/menu_hud.h"
#include "game/widgets/character_view.h"
#include "game/widgets/item_widgets.h"
#include "game/widgets/toggle_button.h"

using namespace MenuLook;

namespace {

// Negative because it is added to the full height between the column's two vertical anchors: it
// takes off kTop above the column and kEdge below it.
constexpr float kBelow = -kTop - kEdge;  // height of a column relative to the screen's height
// Distance from the side of one column to the same side of the next.
constexpr float kStep = kColumn + Look::kGap;
constexpr float kSwitchSeconds = 0.24f;
constexpr float kInside = 20;

// Returns a column's place. Negative numbers count from the right: -1 is the last column.
Place Column(int number) {
  // The same edge serves as anchor and pivot, so x is measured from the left for 0 and up, and
  // from the right for negative numbers. Column(1) begins at kEdge + kStep; Column(-1) ends kEdge
  // short of the right side, and Column(-2) ends one kStep further left.
  const float edge = number < 0 ? 1 : 0;
  const float x = number < 0 ? -kEdge + static_cast<float>(number + 1) * kStep
                             : kEdge + static_cast<float>(number) * kStep;
  return {{edge, 0}, {edge, 1}, {edge, 1}, {x, -kTop}, {kColumn, kBelow}};
}

// Returns the place of one of `count` equal parts of a column. Number 0 is at the top.
Place ShareOfHeight(int number, int count, float gap) {
  // The anchors divide the height as if there were no gaps; position and size then correct for
  // them. For number 1 of 4 with a gap of 16 in a height of 400, the anchors span 0.5 to 0.75,
  // which is 100 high. The size takes off 12, leaving 88, and the position moves the part down by
  // 4, so it begins 104 below the top: one part and one gap (88 + 16).
  const float share = 1 / static_cast<float>(count), above = static_cast<float>(number) * share;
  return {{0, 1 - above - share}, {1, 1 - above}, {0.5f, 1}, {0, -above * gap}, {0, (share - 1) * gap}};
}

// Adds a red dot with a number, which marks new things.
void AddCount(SceneObject& tile, Ref<SceneObject>& dot, Ref<Text>& count) {
  // Hands the dot and its text back through `dot` and `count`. The text is a child of the dot, so
  // switching the dot on or off covers both. It starts switched off and without a number.
  Image& red = Picture(tile, "News", {Anchor::TopRight, {-12, -12}, {52, 52}}, "Sprites/circle", Look::kBad);
  count = &Caption(red.Owner(), "Count", Place(), "", 34);
  count->shadow = Color::Clear;
  dot = &red.Owner();
  dot->SetActive(false);
}

// --- universes ---

void AddPicture(SceneObject& entry, const Universe& universe, float height) {
  Picture(entry, "Picture", {Anchor::Center, {0, height}, {176, 176}}, universe.Picture())
      .With<PreviewIcon>();
}

// The universe's name is used three times: as the object's name, as the item's `universeName`, and
// in lower case as the end of the translation key. A new universe therefore needs an "ip_title_"
// text as well.
UniverseItem& AddUniverse(SceneObject& column, const Universe& universe, const Place& place) {
  SceneObject& entry = column.AddChild(universe.Name);
  PlaceOf(entry) = place;
  auto& toggle = ToggleButton::Build(entry);
  AddFramedPlates(toggle, kPlate, Look::kPanel);
  GiveSound(toggle);
  AddPicture(entry, universe, 34);
  Localized(entry, "Name", {{0, 0}, {1, 0}, {0.5f, 0}, {0, 6}, {-16, 78}},
            "ip_title_" + ToLower(universe.Name), kSmallest)
      .wraps = true;
  auto& item = entry.Add<UniverseItem>();
  item.universeName = universe.Name;
  AddCount(entry, item.notification, item.notificationCount);
  return item;
}

// Fills the first column with two alternatives in the same space: a toggle for each universe, or a
// single plate with one picture. The plate starts hidden. The view gets both objects, and the
// universe controller gets the items in the order of LoadoutUniverses().
void AddUniverses(SceneObject& page, EquipmentLoadoutController& hub) {
  SceneObject& selector = page.AddChild("Universes");
  PlaceOf(selector) = Column(0);
  auto& view = selector.Add<EquipmentUniverseView>();
  auto& universes = selector.Add<EquipmentUniverseController>();
  universes.SetView(view);
  // Both callbacks keep a reference to `hub`, so the controller must live as long as the view can
  // call them. The first reads the current loadout; the second passes a choice back to the
  // controller.
  view.shown = [&hub] { return hub.CurrentLoadout(); };
  view.choose = [&hub](int id) { hub.UpdateCurrentLoadoutValue(id, {}, true); };
  view.multiUniverses = &selector.AddChild("All");
  PlaceOf(*view.multiUniverses) = Place();
  const auto all = LoadoutUniverses();
  for (int i = 0; i < std::ssize(all); ++i) {
    const Place place = ShareOfHeight(i, static_cast<int>(all.size()), Look::kGap);
    universes.items.emplace_back(&AddUniverse(*view.multiUniverses, all[i], place));
  }
  view.singleUniverse = &Plate(selector, "Single", {Anchor::Top, {0, 0}, {kColumn, 204}}).Owner();
  // front() requires LoadoutUniverses() to return at least one universe.
  AddPicture(*view.singleUniverse, all.front(), 0);
  view.singleUniverse->SetActive(false);
  hub.View()._universeController = &universes;
}

// --- slots ---

// Adds a star with the item's level, and above its picture what is happening with it, such as an upgrade.
EquipmentLoadoutTile::EquipmentLoadoutTileStatus AddStatus(SceneObject& tile, const char* name,
                                                           const char* icon = nullptr, Color color = {},
                                                           const char* key = nullptr) {
  // Each status is a layer over the whole tile with a star and level text of its own, hidden at
  // first. The level therefore has to be written to the status that is being shown.
  SceneObject& status = tile.AddChild(name);
  PlaceOf(status) = Place();
  status.SetActive(false);
  Picture(status, "Star", {Anchor::BottomLeft, {kInside, 24}, {36, 36}}, "Sprites/star", Look::kGold);
  Text& level = Caption(status, "Level", {Anchor::BottomLeft, {66, 16}, {100, 52}}, "", 40, Anchor::Left);
  level.color = Look::kGold;
  // A status without an icon has no line above the picture, so its third reference stays empty. Of
  // the four statuses in AddSlot, this applies to "Own".
  if (!icon) return {&status, &level, {}};
  Picture(status, "Icon", {Anchor::TopLeft, {14, -21}, {34, 34}}, icon, color);
  const Place line{Anchor::TopLeft, {52, -16}, {166, 44}};
  // With a key the line is a translated text, as in "Ready". Without one it is an empty caption to
  // be filled while the page runs, as in "Upgrading" and "OnTrial".
  Text& text = key ? Beside(status, "Text", line, key) : Caption(status, "Left", line, "", 32, Anchor::Left);
  text.color = color;
  return {&status, &level, &text};
}

// Builds half a column as a button with a tile on it, and adds the tile to `view.tiles`. The type
// alone decides the half: primary weapon and body armour go to the top, anything else to the
// bottom. Two types of the same half in one column would cover each other.
Button& AddSlot(SceneObject& column, EquipmentLoadoutTile::Type type, EquipmentLoadoutView& view) {
  const bool isUpper =
      type == EquipmentLoadoutTile::Type::PrimaryWeapon || type == EquipmentLoadoutTile::Type::BodyArmor;
  const Place place = ShareOfHeight(isUpper ? 0 : 1, 2, Look::kGap);
  Button& button = BareButton(column, std::string(EnumName(type)), place);
  button.With<Image>().tint = kPlate;
  SceneObject& plate = button.Owner();
  auto& tile = plate.Add<EquipmentLoadoutTile>();
  tile.type = type;
  tile.previewIcon =
      &Picture(plate, "Picture", {Anchor::Center, {0, 40}, {230, 230}}, "Images_Items/image_empty");
  Text& name = Caption(plate, "Name", {{0, 0}, {1, 0}, {0, 0}, {kInside, 70}, {-kInside - 8, 80}}, "", 32,
                       Anchor::BottomLeft);
  name.wraps = true;
  tile.itemName = &name;
  tile.defaultStatus = AddStatus(plate, "Own");
  tile.readyStatus = AddStatus(plate, "Ready", "Sprites/arrow_up", Look::kGood, "hub_upgrade");
  tile.upgradingStatus = AddStatus(plate, "Upgrading", "Sprites/clock", Look::kText);
  tile.trialStatus = AddStatus(plate, "OnTrial", "Sprites/clock", Look::kGold);
  Localized(*tile.trialStatus.statusObject, "Trial", {Anchor::BottomRight, {-kInside, 20}, {150, 44}},
            "hub_trial", kSmallest, Anchor::Right)
      .color = Look::kGold;
  AddCount(plate, tile.notification, tile.notificationCount);
  RarityLine(plate);
  // The tile gets the click as well as the view: AddSlots adds a second handler to this button,
  // which opens the page for the slot.
  button.OnClick.Add(&tile, &EquipmentLoadoutTile::OnClick);
  view.tiles.emplace_back(&tile);
  return button;
}

// Puts both slots under one CanvasGroup, which is returned so that AddSwitchMotion can fade them
// together. Swapping `upper` and `lower` would not swap the slots on screen, since AddSlot goes by
// the type; it would only change the group's name and the order of the tiles.
Ref<CanvasGroup> AddSlots(SceneObject& page, EquipmentLoadoutView& view, int column,
                          EquipmentLoadoutTile::Type upper, void (EquipmentLoadoutView::*openUpper)(),
                          EquipmentLoadoutTile::Type lower, void (EquipmentLoadoutView::*openLower)()) {
  auto& group = Child<CanvasGroup>(page, "Slots" + std::string(EnumName(upper)));
  group.place = Column(column);
  AddSlot(group.Owner(), upper, view).OnClick.Add(&view, openUpper);
  AddSlot(group.Owner(), lower, view).OnClick.Add(&view, openLower);
  return &group;
}

// --- the figure ---

void AddFigure(const Menu& menu, EquipmentLoadoutController& hub) {
  SceneObject& page = hub.View().Owner();
  // Leaves out two columns on each side: universes and weapons on the left, armour and worth on
  // the right.
  constexpr float kSides = kEdge + 2 * kStep;
  auto& area = Child<CharacterSwipeForRotation>(page, "Figure");
  area.place =
      Place::Fill({.left = kSides, .right = kSides, .top = kTop, .bottom = kEdge + kFinger + Look::kGap});
  SceneObject& position = area.Owner().AddChild("CharacterLoadoutMenu");
  PlaceOf(position) = Place();
  // Registers an empty object that covers the area as a place for the figure. The object's name
  // identifies the position, so it can't be changed here alone.
  menu.hub.Get<PreviewCharacterPositionSwitcher>()->positions.push_back({.transform = &position});
  hub.characterSwipeForRotation = &area;
  hub.Customization = menu.hud.customization;
  hub.CustomizationOnLevel = menu.hud.customizationOnLevel;

  // The anchors span the page's width, and the negative size takes off the side columns, so the
  // button is as wide as the figure's area above it. Its label starts empty and is handed to the
  // view as `characterName`.
  Button& who = PlainButton(page, "btnCustomization",
                            {{0, 0}, {1, 0}, {0.5f, 0}, {0, kEdge}, {-2 * kSides, kFinger}}, "");
  Text& name = who.Child<Text>("Label");
  name.size = 42;
  hub.View().characterName = &name.With<LocalizationTextUI>();
  Picture(who.Owner(), "Sign", {Anchor::Right, {-24, 0}, {48, 48}}, "Sprites/arrow_right", Look::kFaintText);
  who.OnClick.Add(&hub.View(), &EquipmentLoadoutView::OnEquipmentBtnCustomizationClick);
}

// --- ratings ---

Text& AddRating(SceneObject& panel, const char* key, float top) {
  // The label is 18 lower than the value because it is less high, which brings their centres close
  // together. With a top of 12, the value spans 12 to 84 and the label 30 to 70.
  Beside(panel, key, {Anchor::TopLeft, {20, -top - 18}, {140, 40}}, key).color = Look::kFaintText;
  return Caption(panel, std::string(key) + "Value", {Anchor::TopRight, {-16, -top}, {104, 72}}, "", 58,
                 Anchor::Right);
}

// Takes one of four equal parts of the tiles' area. AddBoost divides the same area with the same
// count and gap, so a number may be used only once across both functions.
Ref<EquipmentLoadoutConsumableTile> AddSupply(SceneObject& tiles, ConsumableItemType type, int number,
                                              EquipmentLoadoutView& view,
                                              void (EquipmentLoadoutView::*open)()) {
  Button& button = BareButton(tiles, type == ConsumableItemType::MedKit ? "btnMedikit" : "btnGrenade",
                              ShareOfHeight(number, 4, 16));
  button.With<Image>().tint = Look::kButton;
  button.OnClick.Add(&view, open);
  return &FillSupplyTile(button.Owner(), type, 84);
}

// Builds a plate rather than a button: unlike a supply, a boost has no click handler.
void AddBoost(SceneObject& tiles, BoostTypes type, int number) {
  const bool isDamage = type == BoostTypes::Dmg;
  SceneObject& plate =
      Plate(tiles, isDamage ? "Damage" : "Experience", ShareOfHeight(number, 4, 16), Look::kInset).Owner();
  Picture(plate, "Picture", {Anchor::Left, {8, 0}, {80, 80}},
          isDamage ? "Images_Items/image_boost_dmg" : "Images_Items/image_boost_exp");
  auto& tile = plate.Add<EquipmentLoadoutBoostTile>();
  tile.type = type;
  Localized(plate, "Name", {Anchor::Right, {-8, 24}, {154, 40}},
            isDamage ? "equipment_damage" : "hub_experience", kSmallest, Anchor::Right)
      .color = Look::kFaintText;
  // The countdown and the dash share this place, so only one of them should be active at a time.
  // The tile gets both objects for that purpose.
  const Place value{Anchor::Right, {-8, -20}, {154, 44}};
  tile.countdown = &Caption(plate, "Left", value, "", 32, Anchor::Right);
  tile.activeState = &tile.countdown->Owner();
  tile.inactiveState = &Caption(plate, "None", value, "–", 32, Anchor::Right).Owner();
}

void AddWorth(const Menu& menu, EquipmentLoadoutController& hub) {
  EquipmentLoadoutView& view = hub.View();
  Place place = Column(-1);
  // A column hangs from its top, so a smaller height frees space at the bottom. The battle button
  // stands there, one gap below the panel.
  place.size.y -= kFinger + Look::kGap;
  SceneObject& panel = Plate(view.Owner(), "Worth", place).Owner();
  hub.attackRatioText = &AddRating(panel, "pause_attack", 12);
  hub.defenseRatioText = &AddRating(panel, "pause_defence", 86);
  SceneObject& tiles = panel.AddChild("Tiles");
  // The second rating ends at 86 + 72 = 158, so the tiles begin 14 below it.
  PlaceOf(tiles) = Place::Fill({.left = 16, .right = 16, .top = 172, .bottom = 16});
  view.medkitTile = AddSupply(tiles, ConsumableItemType::MedKit, 0, view,
                              &EquipmentLoadoutView::OnEquipmentBtnMedikitClick);
  view.ammoTile = AddSupply(tiles, ConsumableItemType::Grenade, 1, view,
                            &EquipmentLoadoutView::OnEquipmentBtnGrenadeClick);
  AddBoost(tiles, BoostTypes::Dmg, 2);
  AddBoost(tiles, BoostTypes::Exp, 3);
  Button& battle =
      PlainButton(view.Owner(), "btnBattle", {Anchor::BottomRight, {-kEdge, kEdge}, {kColumn, kFinger}},
                  "menu_battle", Look::kAccent);
  battle.Child<Text>("Label").size = 46;
  battle.OnClick.Add(&menu.hub, &MainSceneConnection::BattleNow);
}

// Fades the slots out, updates them, and fades them in again.
void AddSwitchMotion(EquipmentLoadoutController& hub, std::vector<Ref<CanvasGroup>> groups) {
  auto& animator = hub.Owner().Add<WidgetAnimator>();
  // Opacity falls to zero in the first half and rises again in the second: progress 0 gives 1,
  // 0.25 gives 0.5, 0.5 gives 0, and 1 gives 1.
  const auto show = [groups = std::move(groups)](float progress) {
    for (const auto& group : groups) group->opacity = std::abs(1 - 2 * progress);
  };
  // "Gone" is reached halfway, after 0.12 of the 0.24 seconds, exactly when the opacity is 0.
  // UpdateTiles runs at that moment, so the slots change unseen; at another moment the change
  // would be visible.
  animator.Add("Switch", {.seconds = kSwitchSeconds, .show = show, .moments = {{0.5f, "Gone"}}});
  animator.At("Gone").Add(&hub, &EquipmentLoadoutController::UpdateTiles);
}

}

// Needs a controller that already has its view. AddSwitchMotion must follow both AddSlots calls
// because it takes the groups they return. Those calls also set the order of `view.tiles`: primary
// weapon, melee weapon, body armour, legs.
void FillLoadoutHub(const Menu& menu, EquipmentLoadoutController& hub) {
  EquipmentLoadoutView& view = hub.View();
  SceneObject& page = view.Owner();
  AddHeader(view, "hub_title", {}, &EquipmentLoadoutView::OnEquipmentBtnBackClick);
  AddUniverses(page, hub);
  AddFigure(menu, hub);
  using enum EquipmentLoadoutTile::Type;
  const auto weapons =
      AddSlots(page, view, 1, PrimaryWeapon, &EquipmentLoadoutView::OnEquipmentBtnWeaponClick, MeleeWeapon,
               &EquipmentLoadoutView::OnEquipmentBtnMeleeClick);
  const auto armor = AddSlots(page, view, -2, BodyArmor, &EquipmentLoadoutView::OnEquipmentBtnArmorClick,
                              LegsArmor, &EquipmentLoadoutView::OnEquipmentBtnShoesClick);
  AddWorth(menu, hub);
  AddSwitchMotion(hub, {weapons, armor});
}
