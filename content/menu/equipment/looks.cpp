// The page for the player's looks: universes and characters on the left, the figure from the waist up, and on
// the right the part that is being changed.
#include "content/menu/equipment/figure.h"
#include "content/menu/equipment/list.h"
#include "content/menu/equipment/pages.h"
#include "content/menu/equipment/parts.h"
#include "content/models/figures.h"
#include "engine/ui/layout.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/slider.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/equipment/customization_page.h"
#include "game/menu/loadout/loadout_hub.h"
#include "game/menu/shell/menu_hud.h"
#include "game/widgets/character_view.h"
#include "game/widgets/item_widgets.h"
#include "game/widgets/toggle_button.h"

using namespace MenuLook;

namespace {

using View = EquipmentCustomizationView;

constexpr float kUniverse = 130, kRowGap = 16;
constexpr float kTab = 110, kTones = 232;
const Place kButton{{0, 0}, {1, 0}, {0.5f, 0}, {0, 0}, {0, kFinger}};  // at the bottom of the right part

// --- the lists ---

void BuildUniverse(SceneObject& tile) {
  // A square toggle with a picture. The two plates belong to the toggle's on and off states, so
  // selecting a universe changes the colour behind the picture.
  auto& item = tile.Add<CustomizationItem>();
  auto& toggle = ToggleButton::Build(tile);
  toggle.place = {Anchor::TopLeft, {0, 0}, {kUniverse, kUniverse}};
  toggle.parentAsToggleGroup = false;  // the page sets which universe is selected
  GiveSound(toggle);
  Plate(*toggle.isOffState, "Plate", Place());
  Plate(*toggle.isOnState, "Plate", Place(), Look::kAccent);
  item.icon = &Picture(tile, "Picture", {Anchor::Center, {0, 0}, {114, 114}}, "").With<PreviewIcon>();
  item.lockedTick =
      &Picture(tile, "Lock", {Anchor::BottomRight, {-10, 10}, {44, 44}}, "Sprites/lock", Look::kText).Owner();
}

// Puts a row of universes and a column of items into one scrolling area, so they move together.
// The view gets a template and a parent for each and creates the entries later.
void AddLists(View& view) {
  auto& list = Child<ScrollView>(view.Owner(), "List");
  list.place = LeftArea(Columns(2));
  list.MakeColumn(kRowGap);
  view.scrollRect = &list;
  SceneObject& universes = list.content->AddChild("Universes");
  PlaceOf(universes) = {Anchor::TopLeft, {0, 0}, {Columns(2), kUniverse}};
  universes.Add<Row>().spacing = kRowGap;
  view.universes.row = std::make_shared<Template>(BuildUniverse);
  view.universes.content = &universes;
  SceneObject& items = list.content->AddChild("Items");
  // The height of 0 is a starting value that FitToContent replaces as items are added. The
  // universes above keep a fixed height, since they are a single row.
  PlaceOf(items) = {Anchor::TopLeft, {0, 0}, {Columns(2), 0}};
  items.Add<Column>().spacing = kRowGap;
  items.Add<FitToContent>().width = false;
  // Reuses the row of the gear lists with a CustomizationItem in place of a GearItem.
  view.items.row =
      std::make_shared<Template>([](SceneObject& tile) { BuildRow(tile, tile.Add<CustomizationItem>()); });
  view.items.content = &items;
}

// --- the right part ---

void AddTabs(SceneObject& right, View& view) {
  struct Tab {
    const char *key, *picture;
  };
  // The order matters: a tab's position here is the number passed to OnTabClick and its index in
  // `view.tabs`. Inserting or moving a tab changes what those numbers mean to the view.
  constexpr Tab kTabs[]{{"looks_character", "image_character_01"},
                        {"looks_hair", "image_kestrun_hair_hair3"},
                        {"looks_beard", "image_kestrun_beard_beard4"},
                        {"looks_headgear", "image_kestrun_accessory_headarmor20"}};
  SceneObject& tabs = right.AddChild("Tabs");
  // The 4 is the number of entries in kTabs and has to change with it. Four tabs of 110, each with
  // a gap of 16, make 504.
  PlaceOf(tabs) = {Anchor::TopRight, {0, 0}, {Columns(2) - 200, 4 * (kTab + kRowGap)}};
  int number = 0;
  for (const Tab& tab : kTabs) {
    SceneObject& object = tabs.AddChild(tab.key);
    // Places each tab from the top by its number: number 2 begins 2 * (110 + 16) = 252 below the
    // first.
    PlaceOf(object) = {
        {0, 1}, {1, 1}, {0.5f, 1}, {0, -static_cast<float>(number) * (kTab + kRowGap)}, {0, kTab}};
    auto& toggle = ToggleButton::Build(object);
    GiveSound(toggle);
    Plate(*toggle.isOffState, "Plate", Place(), Look::kButton);
    Plate(*toggle.isOnState, "Plate", Place(), kOpenTab);
    Picture(object, "Picture", {Anchor::Left, {14, 0}, {96, 96}}, std::string("Images_Items/") + tab.picture);
    Beside(object, "Text", Place::Fill({.left = 130, .right = 16}), tab.key, 38);
    toggle.OnClick.Add(&view, &View::OnTabClick, number);
    view.tabs.emplace_back(&toggle);
    ++number;
  }
}

// Adds the sliders for hair and beard, which both choose from HairTones(). The plate stands 24
// above the button at the bottom. Changes go straight to the controller, while the view keeps the
// sliders themselves.
void AddTones(SceneObject& right, EquipmentCustomizationController& page) {
  SceneObject& tones =
      Plate(right, "Tones", {{0, 0}, {1, 0}, {0.5f, 0}, {0, kFinger + 24}, {0, kTones}}).Owner();
  const auto add = [&](const char* key, float top) -> Slider& {
    Localized(tones, key, {{0, 1}, {1, 1}, {0.5f, 1}, {0, -top}, {-56, 40}}, key, 32, Anchor::Left);
    // The slider begins where its label ends, 40 further down. For the beard, with a top of 120,
    // the label spans 120 to 160 and the slider 160 to 214, which fits into the plate's 232.
    const Place place{{0, 1}, {1, 1}, {0.5f, 1}, {0, -top - 40}, {-56, 54}};
    return ToneSlider(tones, std::string(key) + "Slider", place, HairTones());
  };
  Slider &hair = add("looks_hair_colour", 12), &beard = add("looks_beard_colour", 120);
  hair.OnChanged.Add(&page, &EquipmentCustomizationController::OnHairToneValueChanged);
  beard.OnChanged.Add(&page, &EquipmentCustomizationController::OnBeardToneValueChanged);
  page.View().HairSlider = &hair;
  page.View().BeardSlider = &beard;
}

// All of these share the place kButton, so the view should show only one at a time. Nothing is
// hidden here, which leaves the first choice to the view. The two notes say why there is nothing
// to press and have no click handler.
void AddButtons(SceneObject& right, View& view) {
  const auto add = [&](const char* name, const char* key, void (View::*press)(), Color color) {
    Button& button = PlainButton(right, name, kButton, key, color);
    button.OnClick.Add(&view, press);
    return Ref<SceneObject>(&button.Owner());
  };
  view.btnChoose = add("btnChoose", "looks_choose", &View::OnBtnChooseClick, Look::kAccent);
  view.btnPacks = add("btnPacks", "equipment_get_pack", &View::OnBtnPacksClick, Look::kButton);
  view.btnReady = &AddNote(right, "btnReady", kButton, "Sprites/check", Look::kGood, "looks_chosen");
  view.btnLocked =
      &AddNote(right, "btnLocked", kButton, "Sprites/lock", Look::kFaintText, "equipment_from_level");
  // Finds the text inside the note that was just made, so it must come after AddNote. The view can
  // then change the text.
  view.lockedText = view.btnLocked->GetBelow<LocalizationTextUI>(true);
  const auto addPrice = [&](const char* name, CurrencyType type, Ref<Text>& price) {
    Button& button = PriceButton(right, name, kButton, type, "");
    button.OnClick.Add(&view, &View::OnBtnGetNowClick);
    price = &PriceOf(button);
    return Ref<Button>(&button);
  };
  // Each currency has its own button and price text, but both call the same handler, so the
  // handler can't tell from the call which one was pressed.
  view.btnGetNow = addPrice("btnGetNow", CurrencyType::Gold, view.GetNowPrice);
  view.btnGetNowCredits = addPrice("btnGetNowCredits", CurrencyType::Credits, view.GetNowCreditsPrice);
}

}

// Only creates the page and stores its controller in the hub. FillLooks adds the content in a
// second step.
void MakeLooks(const Menu& menu, EquipmentLoadoutView& hub) {
  hub._customizationController =
      &NewPage<EquipmentCustomizationController>(menu, "Looks", &BackgroundView::OnEquipmentShowClick);
}

// MakeLooks must have run for the same hub, because the controller it stored is used here at once.
// The loadout controller is looked up among the menu's pages, so that page has to be there
// already.
void FillLooks(const Menu& menu, EquipmentLoadoutView& hub) {
  EquipmentCustomizationController& page = *hub._customizationController;
  View& view = page.View();
  view._loadOutController = menu.pages.Find<EquipmentLoadoutController>();
  page.Customization = menu.hud.customization;
  page.notices = menu.hud.notices;
  AddHeader(view, "hub_title", "looks_title", &View::OnBtnBackClick);
  AddLists(view);

  constexpr float kSide = kEdge + Columns(2) + Look::kGap;
  SceneObject& middle = view.Owner().AddChild("Middle");
  PlaceOf(middle) = Place::Fill({.left = kSide, .right = kSide, .top = kTop, .bottom = kEdge});
  // The figure's area is 1800 high and begins 56 above the top of `middle`, which cuts off what
  // goes beyond it. That leaves the upper part of the body in view.
  page.characterSwipeForRotation =
      &AddCloseUp(menu, middle, "CharacterCustomization", {{0, 1}, {1, 1}, {0.5f, 1}, {0, 56}, {0, 1800}});
  view.UniverseLocked = &Empty(middle, "lock", "looks_universe_locked");
  view.UniverseLocked->SetActive(false);
  // A strip of 150 along the bottom of the middle area, hidden until the view needs it. It covers
  // the lower end of the visible figure.
  view.ownArmour = &Plate(middle, "OwnArmour", {{0, 0}, {1, 0}, {0.5f, 0}, {0, 0}, {0, 150}}).Owner();
  Localized(*view.ownArmour, "Words", Place::Fill({.left = 24, .right = 24}), "looks_own_armour").wraps =
      true;
  view.ownArmour->SetActive(false);

  SceneObject& right = view.Owner().AddChild("Right");
  PlaceOf(right) = RightArea(Columns(2));
  AddTabs(right, view);
  AddTones(right, page);
  AddButtons(right, view);
}
