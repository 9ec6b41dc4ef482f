/*
 * Builds a scrolling list of gear, the action buttons of the selected item and the hint lines over
 * the preview, for any page that is an EquipmentListController. AddList runs the steps in turn and
 * stores references to the parts in the controller and its view, which fill and switch them later.
 * The rows don't exist yet at that point: the list only gets a template, which calls BuildRow for
 * each row it makes. Many parts share one place on the screen, so they rely on being shown one at
 * a time.
 */
#include "content/menu/equipment/list.h"

#include "content/menu/equipment/parts.h"
#include "content/menu/framed_plates.h"
#include "content/menu/menu.h"
#include "engine/ui/layout.h"
#include "engine/ui/scroll_view.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/equipment/tournament_button.h"
#include "game/widgets/item_widgets.h"
#include "game/widgets/toggle_button.h"

using namespace MenuLook;

namespace {

constexpr float kRow = 170, kRowGap = 16;
constexpr float kWords = 190, kSign = 90;  // where the names begin, and the width of the icon at a row's end
// What is left of a row two columns wide after the picture on the left and the icon on the right.
constexpr float kName = Columns(2) - kWords - kSign;
constexpr Color kChosen{0.16f, 0.15f, 0.19f};

// --- a row ---

// Adds the name and, if there is one, the note below it. Both are centred vertically.
SceneObject& AddWords(SceneObject& tile) {
  // The height starts at 0 and FitToContent sets it from what the column holds, while the width
  // stays at kName. As the object is anchored at the middle of the row's left side, it grows up
  // and down equally.
  SceneObject& words = tile.AddChild("Words");
  PlaceOf(words) = {Anchor::Left, {kWords, 4}, {kName, 0}};
  words.Add<Column>().spacing = 8;
  words.Add<FitToContent>().width = false;
  return words;
}

// Makes the common part of Mark and Countdown: a line with a sign, hidden until the item's state
// calls for it.
SceneObject& AddMark(SceneObject& words, const std::string& name, const std::string& icon, Color color) {
  SceneObject& mark = words.AddChild(name);
  PlaceOf(mark) = {Anchor::TopLeft, {0, 0}, {kName, 44}};
  mark.SetActive(false);
  Picture(mark, "Sign", {Anchor::Left, {0, 0}, {40, 40}}, icon, color);
  return mark;
}
// The sign is 40 wide, so the text begins 12 to the right of it.
const Place kMarkText = Place::Fill({.left = 52});

// Makes a note with a fixed text. `key` is both the translation key and the object's name.
Ref<SceneObject> Mark(SceneObject& words, const std::string& icon, Color color, const std::string& key) {
  SceneObject& mark = AddMark(words, key, icon, color);
  Beside(mark, "Text", kMarkText, key, 32).color = color;
  return &mark;
}

// Makes a note whose text changes. The caption starts empty and is handed back through `time`, so
// that the item can write the remaining time into it.
Ref<SceneObject> Countdown(SceneObject& words, const std::string& name, Color color, Ref<Text>& time) {
  SceneObject& mark = AddMark(words, name, "Sprites/clock", color);
  time = &Caption(mark, "Text", kMarkText, "", 32, Anchor::Left);
  time->color = color;
  return &mark;
}

// --- the list ---

SceneObject& AddGroup(SceneObject& content, const std::string& name) {
  // Like the words in a row, a group starts with no height and grows with its rows; only its width
  // is fixed.
  SceneObject& group = content.AddChild(name);
  PlaceOf(group) = {Anchor::TopLeft, {0, 0}, {Columns(2), 0}};
  group.Add<Column>().spacing = kRowGap;
  group.Add<FitToContent>().width = false;
  return group;
}

// Adds an arrow that says that there is something to do above or below the visible rows. It is on the edge of
// the list, where it covers no text.
SceneObject& AddHint(SceneObject& page, const std::string& name, const Place& place,
                     const std::string& icon) {
  Image& dot = Picture(page, name, place, "Sprites/circle", Look::kBad);
  Picture(dot.Owner(), "Way", {Anchor::Center, {0, 0}, {36, 36}}, icon);
  dot.Owner().SetActive(false);
  return dot.Owner();
}

// Puts two groups into one scrolling column, the player's own gear above the rest, and tells the
// page where to create the rows of each. The separator is made here, before there are rows, as the
// first child of the lower group.
template <class Gear>
void AddRows(EquipmentListController<Gear>& page) {
  EquipmentListView& view = page.View();
  auto& list = Child<ScrollView>(view.Owner(), "List");
  list.place = LeftArea(Columns(2));
  list.MakeColumn(kRowGap);
  view.scrollRect = &list;
  // Both groups share this template. It adds the GearItem of the page's own gear type, then lets
  // BuildRow fill in the parts that the item has in common with other kinds.
  const auto row =
      std::make_shared<Template>([](SceneObject& tile) { BuildRow(tile, tile.Add<GearItem<Gear>>()); });
  SceneObject &own = AddGroup(*list.content, "Own"), &others = AddGroup(*list.content, "Others");
  Localized(others, "Separator", {Anchor::TopLeft, {0, 0}, {Columns(2), 60}}, "equipment_others", kSmallest)
      .color = Look::kFaintText;
  page.own.row = page.others.row = row;
  page.own.content = &own;
  page.others.content = &others;
  // The centre of a list two columns wide: one column and half the gap between the two.
  const float middle = kEdge + Columns(1) + Look::kGap / 2;
  // Hangs from its top edge, which is 24 above the line at kTop, so 28 of its 52 reach below that
  // line.
  view.topNotification = &AddHint(
      view.Owner(), "Above", {{0, 1}, {0, 1}, {0.5f, 1}, {middle, -kTop + 24}, {52, 52}}, "Sprites/arrow_up");
  // Stands on its bottom edge, 26 below the line at kEdge, so half of its 52 is on either side.
  view.bottomNotification =
      &AddHint(view.Owner(), "Below", {{0, 0}, {0, 0}, {0.5f, 0}, {middle, kEdge - 26}, {52, 52}},
               "Sprites/arrow_down");
}

// --- the page's buttons ---

SceneObject& AddTournament(SceneObject& actions) {
  // Lays three lines over each other in one button, for a cup that is coming, one that is running,
  // and none. TournamentButton gets all three, along with the time texts of the first two, and
  // handles the click.
  Button& button = TextButton(actions, "btnTournament", kAction, {});
  SceneObject& object = button.Owner();
  auto& tournament = object.Add<TournamentButton>();
  button.OnClick.Add(&tournament, &TournamentButton::OnBtnTournamentClick);
  Picture(object, "Cup", {Anchor::Left, {28, 0}, {64, 64}}, "Sprites/trophy", Look::kGold);
  const auto addLine = [&](const char* name, const char* key) -> SceneObject& {
    SceneObject& line = object.AddChild(name);
    // The cup ends at 28 + 64 = 92, so the words begin 20 after it.
    PlaceOf(line) = Place::Fill({.left = 112, .right = 24});
    // Takes 190 off the right, which is the width that addTime gives the time. A longer time needs
    // both numbers changed.
    Beside(line, "Words", {{0, 0}, {1, 1}, {0, 0.5f}, {0, 0}, {-190, 0}}, key, 34);
    return line;
  };
  const auto addTime = [&](SceneObject& line) {
    return Ref<Text>(&Caption(line, "Time", {Anchor::Right, {0, 0}, {190, 50}}, "", 34, Anchor::Right));
  };
  SceneObject &upcoming = addLine("GameModeBadgeUpcoming", "home_cup_starts"),
              &live = addLine("GameModeBadgeLive", "cup_ends_in"), &none = addLine("inactive", "home_no_cup");
  // This line has no time, so its words may use the full width. FindChild relies on the name
  // "Words" given in addLine.
  PlaceOf(*none.FindChild("Words")) = Place();
  tournament.gameModeBadgeUpcoming = &upcoming;
  tournament.nextEventInTimeText = addTime(upcoming);
  tournament.gameModeBadgeLive = &live;
  tournament.currentEventTimeText = addTime(live);
  tournament.inactive = &none;
  return object;
}

void AddTrial(SceneObject& actions, EquipmentListView& view) {
  Button& button = PriceButton(actions, "btnTrial", kAction, CurrencyType::Gold, "");
  button.OnClick.Add(&view, &EquipmentListView::OnBtnTrialClick);
  view.btnTrial = &button;
  view.TrialButtonPrice = &PriceOf(button);
  // Moves the price to the right to make room for the name, which ends 210 before the button's
  // right side. The lookup depends on PriceButton having a child named "Words".
  PlaceOf(*button.Owner().FindChild("Words")) = {Anchor::Right, {-28, 0}, {0, 60}};
  Text& name = Beside(button.Owner(), "Name", Place::Fill({.left = 32, .right = 210}), "equipment_try", 42);
  name.color = kDark;
  name.shadow = Color::Clear;
}

// Puts all the actions in the same place, kAction, so the view must show no more than one at a
// time. "btnReady" is a note without a click handler; it says that the item is already in use.
void AddActions(SceneObject& actions, EquipmentListView& view) {
  const auto add = [&](const char* name, const char* key, void (EquipmentListView::*press)(),
                       Color color = Look::kButton) {
    Button& button = PlainButton(actions, name, kAction, key, color);
    button.OnClick.Add(&view, press);
    return Ref<SceneObject>(&button.Owner());
  };
  AddTrial(actions, view);
  view.btnEquip = add("btnEquip", "equipment_equip", &EquipmentListView::OnBtnEquipClick, Look::kAccent);
  view.btnLocked = add("btnLocked", "equipment_unlock", &EquipmentListView::OnBtnUnlockClick);
  view.btnPacks = add("btnPacks", "equipment_get_pack", &EquipmentListView::OnBtnPacksClick);
  view.btnSwitchCharacter =
      add("btnSwitchCharacter", "equipment_other_character", &EquipmentListView::OnBtnSwitchCharacterClick);
  view.btnReady = &AddNote(actions, "btnReady", kAction, "Sprites/check", Look::kGood, "equipment_in_use");
  view.btnTournament = &AddTournament(actions);
  // Comes last because the view needs the references to all the buttons before it can switch them.
  view.ShowButton({});
}

// --- above the preview ---

SceneObject& AddMiddle(EquipmentListView& view) {
  // The space between two equal sides, each two columns wide.
  constexpr float kSide = kEdge + Columns(2) + Look::kGap;
  SceneObject& middle = view.Owner().AddChild("Middle");
  PlaceOf(middle) = Place::Fill({.left = kSide, .right = kSide, .top = kTop, .bottom = kEdge});
  return middle;
}

// Adds a line that stays centred, regardless of the length of its text.
SceneObject& AddLine(SceneObject& middle, const std::string& name) {
  // Only the width follows the content; the height stays at 96. With insets of 16 above and below,
  // 64 are left for what is in the line, which is the height of kInLine and of the picture.
  // Because the plate is anchored at the top centre, it widens equally to both sides.
  SceneObject& line = Plate(middle, name, {Anchor::Top, {0, 0}, {0, 96}}).Owner();
  auto& row = line.Add<Row>();
  row.spacing = 16;
  row.insets = {.left = 24, .right = 24, .top = 16, .bottom = 16};
  line.Add<FitToContent>().height = false;
  line.SetActive(false);
  return line;
}
// The width of 0 is a starting value: addWords adds a FitToContent that sets it from the text.
const Place kInLine{Anchor::TopLeft, {0, 0}, {0, 64}};

// Adds two hidden lines in the same place: who alone can use the item, with picture and name, and
// how long a trial lasts. They would cover each other if both were shown.
void AddHints(SceneObject& middle, EquipmentListView& view) {
  const auto addWords = [](SceneObject& line, const char* name, const char* key, Color color) -> Text& {
    Text& words = Localized(line, name, kInLine, key, 34, Anchor::Left);
    words.With<FitToContent>().height = false;
    words.color = color;
    return words;
  };
  SceneObject& other = AddLine(middle, "AvailableOnlyFor");
  view.AvailableOnlyFor = &other;
  view.AvailableOnlyFor_Image =
      &Picture(other, "Who", {Anchor::TopLeft, {0, 0}, {64, 64}}, "").With<PreviewIcon>();
  addWords(other, "Words", "equipment_only_for", Look::kFaintText);
  view.AvailableOnlyFor_Text = &addWords(other, "Name", "", Look::kText).With<LocalizationTextUI>();

  SceneObject& trial = AddLine(middle, "TrialHint");
  view.trialHint = &trial;
  addWords(trial, "Words", "equipment_on_trial", Look::kFaintText);
  // Unlike the words, the time has a fixed width, so the centred line doesn't shift whenever the
  // digits change.
  Text& time = Caption(trial, "Time", {Anchor::TopLeft, {0, 0}, {170, 64}}, "", 38, Anchor::Left);
  time.color = Look::kGold;
  view.trialHintCountdown = &time;
}

}

// The caller adds the item to the tile first and passes it in, so one layout serves different
// kinds of item; the page for the player's looks uses it too. This function only creates the parts
// and stores them in the item, whose own code decides which of them show.
void BuildRow(SceneObject& tile, EquipmentItem& item) {
  auto& toggle = ToggleButton::Build(tile);
  toggle.place = {Anchor::TopLeft, {0, 0}, {Columns(2), kRow}};
  toggle.parentAsToggleGroup = false;  // the page sets which row is selected
  GiveSound(toggle);
  AddFramedPlates(toggle, kPlate, kChosen);
  item.icon = &Picture(tile, "Picture", {Anchor::Left, {16, 2}, {150, 150}}, "").With<PreviewIcon>();
  item.rarityView = &RarityLine(tile);

  SceneObject& words = AddWords(tile);
  Text& name = Beside(words, "Name", {Anchor::TopLeft, {0, 0}, {kName, 48}}, "", 36);
  // A long name takes more lines instead of more width. Its height then grows, and the column
  // moves the notes below it down.
  name.wraps = true;
  name.With<FitToContent>().width = false;
  item.titleText = &name.With<LocalizationTextUI>();
  item.uplockedState = Mark(words, "Sprites/star", Look::kGold, "equipment_new");
  item.readyToCreateState = Mark(words, "Sprites/plus", Look::kGood, "equipment_can_be_built");
  item.readyState = Mark(words, "Sprites/arrow_up", Look::kGood, "equipment_can_be_raised");
  item.trialState = Countdown(words, "OnTrial", Look::kGold, item.trialCountDownText);
  item.inProcessState = Countdown(words, "Upgrading", Look::kText, item.countDownText);

  // The three icons share this place at the row's end, so a row should show one of them at most.
  const Place sign{Anchor::Right, {-18, 4}, {56, 56}};
  item.readyTick = &Picture(tile, "Tick", sign, "Sprites/check", Look::kGood).Owner();
  item.blueprintsTick = &Picture(tile, "Plans", sign, "Images_Items/image_blueprint").Owner();
  item.lockedTick = &Picture(tile, "Lock", sign, "Sprites/lock", Look::kFaintText).Owner();
}

// The panel must be built before this call, since the buttons go into its `actions` and the page
// keeps its info and values tab. The caller gets the middle area back with the hints already in
// it.
template <class Gear, class Info>
SceneObject& AddList(EquipmentListController<Gear>& page, const ItemPanel<Info>& panel,
                     const std::string& partKey) {
  EquipmentListView& view = page.View();
  AddHeader(view, "hub_title", partKey, &EquipmentListView::OnBtnBackClick);
  page.infoPanel = &panel.info;
  view.InfoToggleButton = &panel.valuesTab;
  AddRows(page);
  AddActions(panel.actions, view);
  SceneObject& middle = AddMiddle(view);
  AddHints(middle, view);
  return middle;
}

// The template's body is in this source file, so other files can link only to the combinations
// listed here. A page for another type of gear needs its own line.
template SceneObject& AddList(EquipmentListController<WeaponGear>&, const ItemPanel<CurrentWeaponInfoPanel>&,
                              const std::string&);
template SceneObject& AddList(EquipmentListController<ArmorGear>&, const ItemPanel<CurrentArmorInfoPanel>&,
                              const std::string&);
