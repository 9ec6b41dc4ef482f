/*
 * Builds the side panel for one selected item, on weapon and armour pages alike. AddPanel makes
 * two tabs and the card behind each, then hands the values card and one info object from helper to
 * helper. The helpers create the widgets and leave references to them in info or in its
 * sub-panels, through which the game code fills and switches them later. Item data isn't read
 * here; apart from a few start states, the code decides only layout and wiring. The tournament
 * hint and the sub-panels for locked items, blueprints and upgrades share the place kSub, so they
 * have to be shown one at a time.
 */
#include "content/menu/equipment/panels.h"

#include "content/menu/equipment/parts.h"
#include "engine/ui/layout.h"
#include "game/framework/texts/localization_text.h"
#include "game/menu/equipment/gun_preview.h"
#include "game/menu/equipment/skins.h"
#include "game/menu/upgrades/blueprints_panel.h"
#include "game/menu/upgrades/upgrade_panel.h"
#include "game/widgets/item_widgets.h"
#include "game/widgets/navigation.h"
#include "game/widgets/toggle_button.h"

using namespace MenuLook;

namespace {

constexpr float kTab = 96, kPad = 28, kBetween = 16;
// Two halves and one gap make 2 * kHalf + 16 = Columns(2) - 56, the inner width of the card.
// kAction in panels.h spells out the same 56, so a new kPad has to be matched there.
constexpr float kHalf = (Columns(2) - 2 * kPad - kBetween) / 2;  // for two buttons side by side
constexpr float kLowest = 20;                                    // space below the buttons
// The place above the bottom button: a line of text, and another button.
const Place kSub{{0, 0}, {1, 0}, {0.5f, 0}, {0, kLowest + kFinger + kBetween}, {-2 * kPad, 176}};

// Without a place, a part gets Place(). Siblings made that way, such as the upgrade sections,
// cover the same area and have to be switched rather than stacked.
SceneObject& Part(SceneObject& parent, const std::string& name, const Place& place = Place()) {
  SceneObject& part = parent.AddChild(name);
  PlaceOf(part) = place;
  return part;
}

// --- name and rating ---

void AddName(SceneObject& values, auto& info) {
  // Since info is auto&, this works for the weapon and the armour panel without a common base, as
  // long as both have fields with these names.
  info.rarityView = &Rarity(values, "Rarity", {Anchor::TopLeft, {kPad, -26}, {8, 96}});
  Text& name = Beside(values, "Name", {Anchor::TopLeft, {52, -9}, {284, 74}}, "", 44);
  name.wraps = true;  // long names take two lines
  // Keeps the localization component rather than the Text, so that the name can be set by key. The
  // same is done for the descriptions and the level texts.
  info.itemName = name.Get<LocalizationTextUI>();
  Picture(values, "Star", {Anchor::TopLeft, {52, -84}, {38, 38}}, "Sprites/star", Look::kGold);
  Text& level = Caption(values, "Level", {Anchor::TopLeft, {98, -81}, {46, 44}}, "", 38, Anchor::Left);
  level.color = Look::kGold;
  info.upgradeLevelText = &level;

  // The five states lie on one spot, right of the level, whose box ends at 98 + 46 = 144. Default
  // has no icon, so showing it leaves the spot empty.
  SceneObject& states = Part(values, "States", {Anchor::TopLeft, {148, -82}, {42, 42}});
  info.states = &states;
  info.defaultState = &Part(states, "Default");
  info.trialState = &Picture(states, "Trial", Place(), "Sprites/clock", Look::kGold).Owner();
  info.readyState = &Picture(states, "Ready", Place(), "Sprites/arrow_up", Look::kGood).Owner();
  info.inProgressState = &Picture(states, "InProgress", Place(), "Sprites/clock", Look::kText).Owner();
  info.lockedState = &Picture(states, "Locked", Place(), "Sprites/lock", Look::kFaintText).Owner();
}

void AddRating(SceneObject& values, auto& info, const std::string& key) {
  SceneObject& rating = Part(values, "Rating", {Anchor::TopRight, {-kPad, -10}, {220, 80}});
  auto& view = rating.Add<ItemRatioView>();
  // Fills two fields of the view per call: the text through the reference "number", and the state
  // object through the return value. Both states occupy the same box and differ in colour.
  const auto addState = [&](const char* name, Color color, Ref<Text>& number) {
    SceneObject& state = Part(rating, name);
    number = &Caption(state, "Number", Place(), "", 76, Anchor::Right);
    number->color = color;
    return Ref<SceneObject>(&state);
  };
  view.unlockedState = addState("Unlocked", Look::kText, view.unlockedRatioText);
  view.lockedState = addState("Locked", Look::kFaintText, view.lockedRatioText);
  const Place sign{Anchor::Left, {0, 0}, {44, 44}};
  view.moreIndicator = &Picture(rating, "More", sign, "Sprites/arrow_up", Look::kGood).Owner();
  view.lessIndicator = &Picture(rating, "Less", sign, "Sprites/arrow_down", Look::kBad).Owner();
  info.ratioView = &view;
  Localized(values, "RatingName", {Anchor::TopRight, {-kPad, -90}, {360, 38}}, key, kSmallest, Anchor::Right)
      .color = Look::kFaintText;
}

// --- values ---

struct Value {
  // The format is either a plain pattern or the name of a text with a unit, such as
  // "equipment_metres". The key names the row and its caption.
  const char *key, *format;
  float maxValue;
  // Swaps the colours of the two difference bars in AddValue. Reload sets it, so there Plus gets
  // kBad and Minus gets kGood.
  bool lessIsBetter = false;
};
// Damage has to stay first: for blades, AddWeaponPanel cuts this list down to its first entry. The
// order here is also the order of the rows.
const std::vector<Value> kGunValues{{"equipment_damage", "{0}", 60},
                                    {"equipment_range", "equipment_metres", 60},
                                    {"equipment_rounds", "{0}", 60},
                                    {"equipment_reload", "equipment_seconds", 4, true}};
const std::vector<Value> kDefence{{"equipment_defence", "{0}", 60}};

Ref<ItemParameter> AddValue(SceneObject& values, const Value& value, float top) {
  SceneObject& row = Part(values, value.key, {{0, 1}, {1, 1}, {0.5f, 1}, {0, -top}, {-2 * kPad, 57}});
  auto& bar = row.Add<ItemParameter>();
  bar.format = value.format;
  bar.maxValue = value.maxValue;
  Beside(row, "Name", {Anchor::TopLeft, {0, 0}, {320, 40}}, value.key).color = Look::kFaintText;
  bar.valueText = &Caption(row, "Value", {Anchor::TopRight, {0, 0}, {160, 44}}, "", 36, Anchor::Right);
  // The groove takes the lowest 12 of the row's 57, which leaves 45 for the texts, the higher of
  // which is 44.
  SceneObject& groove =
      Ground(row, "Groove", {{0, 0}, {1, 0}, {0.5f, 0}, {0, 0}, {0, 12}}, Look::kInset).Owner();
  bar.progressImagePlus = &Ground(groove, "Plus", Place(), value.lessIsBetter ? Look::kBad : Look::kGood);
  bar.progressImageMinus = &Ground(groove, "Minus", Place(), value.lessIsBetter ? Look::kGood : Look::kBad);
  bar.progressImage = &Ground(groove, "InUse", Place(), Look::kText);
  return &bar;
}

// --- below the values ---

// Adds an icon with text. The caller may add a value at the end of the line.
SceneObject& Line(SceneObject& parent, const std::string& icon, Color color, const std::string& key) {
  // ValueOf and AddLocked look up "Line" and "Words" by name, so these names can't be changed here
  // alone.
  SceneObject& line = Part(parent, "Line", {{0, 1}, {1, 1}, {0.5f, 1}, {0, 0}, {0, 52}});
  Picture(line, "Sign", {Anchor::Left, {0, 0}, {46, 46}}, icon, color);
  Beside(line, "Words", Place::Fill({.left = 62}), key, 34);
  return line;
}
Text& ValueOf(SceneObject& line) {
  // Narrows the words before adding the value: 210 are kept free on the right, 200 for the value
  // and 10 as a gap. Without this, a long text would run into the number.
  PlaceOf(*line.FindChild("Words")) = Place::Fill({.left = 62, .right = 210});
  return Caption(line, "Value", {Anchor::Right, {0, 0}, {200, 52}}, "", 40, Anchor::Right);
}

GeneralInfoLockedPanel& AddLocked(SceneObject& values) {
  auto& locked = Part(values, "Locked", kSub).Add<GeneralInfoLockedPanel>();
  // Makes one part per reason, all over the same area, and returns it so that the panel can show
  // the one that applies.
  const auto reason = [&](const char* name, const char* key) -> SceneObject& {
    SceneObject& part = Part(locked.Owner(), name);
    Line(part, "Sprites/lock", Look::kFaintText, key);
    return part;
  };
  SceneObject& level = reason("NeedMoreEXP", "equipment_from_level");
  // These two texts are kept because they mention levels, which the panel has to supply. The other
  // two reasons are fixed texts.
  locked.RequiredText = level.FindChild("Line/Words")->Get<LocalizationTextUI>();
  Text& own = Beside(level, "Own", {Anchor::TopLeft, {62, -56}, {440, 44}}, "equipment_your_level");
  own.color = Look::kFaintText;
  locked.CurrentLevelText = own.Get<LocalizationTextUI>();
  locked.NeedMoreEXP = &level;
  locked.GetInPack = &reason("GetInPack", "equipment_in_pack");
  locked.TournamentReward = &reason("TournamentReward", "equipment_prize");
  return locked;
}

// Wires the blueprint count and the two outcomes: enough blueprints, or "NotReady" with its
// buttons for building at once and finding more. Gear selects the matching BlueprintsPanel, whose
// handlers the buttons call.
template <class Gear>
void AddBlueprints(SceneObject& values, SceneObject& build, ItemInfoPanel<Gear>& info) {
  auto& panel = Part(values, "Blueprints", kSub).Add<BlueprintsPanel<Gear>>();
  info.infoBlueprints = &panel;
  panel.progressText =
      &ValueOf(Line(panel.Owner(), "Images_Items/image_blueprint", Color::White, "equipment_blueprints"));
  // The ready state is the Build button itself, which lives in the action column and not below
  // this panel. Hiding the panel's object therefore doesn't hide the button; it is switched
  // through readyState.
  panel.readyState = &build;
  build.Get<Button>()->OnClick.Add(&panel, &BlueprintsPanel<Gear>::OnAssembleButtonClick);

  SceneObject& lacking = Part(panel.Owner(), "NotReady");
  panel.notReadyState = &lacking;
  const Place left{Anchor::BottomLeft, {0, 0}, {kHalf, kFinger}},
      right{Anchor::BottomRight, {0, 0}, {kHalf, kFinger}};
  const auto now = NamedPrice(lacking, "btnAssembleNow", left, CurrencyType::Gold, "equipment_build_now");
  panel.accelerateNowButton = &now.button;
  panel.accelerateNowPriceText = &now.price;
  now.button.OnClick.Add(&panel, &BlueprintsPanel<Gear>::OnAccelerateNowButtonClick);
  Button& find = PlainButton(lacking, "btnFindMore", right, "equipment_find_more");
  find.OnClick.Add(&panel, &BlueprintsPanel<Gear>::OnFindInCratesButtonClick);
  panel.findMoreButton = &find.Owner();
}

// Called for both the "Progress" and the "Ready" section. Each gets its own button with the same
// handler, and the returned label is stored separately, so both labels have to be kept up to date.
template <class Gear>
Ref<LocalizationTextUI> AddNextLevel(SceneObject& section, UpgradePanel<Gear>& panel) {
  Button& button = PlainButton(section, "btnUpgrade", {{0, 0}, {1, 0}, {0.5f, 0}, {0, 0}, {0, kFinger}},
                               "equipment_next_level");
  button.OnClick.Add(&panel, &UpgradePanel<Gear>::OnUpgradeButtonClick);
  return button.Child<Text>("Label").Get<LocalizationTextUI>();
}

template <class Gear>
void AddRunning(UpgradePanel<Gear>& panel) {
  SceneObject& section = Part(panel.Owner(), "Running");
  section.SetActive(false);  // its countdown starts whenever it is activated
  panel.upgradingSection = &section;
  panel.countDownText = &ValueOf(Line(section, "Sprites/clock", Look::kFaintText, "equipment_next_level_in"));
  const Place left{Anchor::BottomLeft, {0, 0}, {kHalf, kFinger}},
      right{Anchor::BottomRight, {0, 0}, {kHalf, kFinger}};
  // This button reuses the price text for a message: the text gets a localization component and
  // the key for the minutes saved, instead of an amount.
  const auto video = NamedPrice(section, "btnVideo", left, CurrencyType::Real, "equipment_video");
  panel.AccelerateForFreeButton = &video.button;
  panel.AccelerateForFreeTitle = &video.price.With<LocalizationTextUI>();
  panel.AccelerateForFreeTitle->SetLocalizationKey("equipment_minutes_less");
  video.button.OnClick.Add(&panel, &UpgradePanel<Gear>::OnAccelerateButtonClick);
  const auto now = NamedPrice(section, "btnUpgradeNow", right, CurrencyType::Gold, "equipment_finish_now");
  panel.UpgradeNowButton = &now.button;
  panel.upgradeNowPriceText = &now.price;
  now.button.OnClick.Add(&panel, &UpgradePanel<Gear>::OnUpgradeNowButtonClick);
}

// Creates four sections in one area: progress, ready, highest level and running. Only the running
// one is switched off here; the panel receives references to all four so that it can choose.
template <class Gear>
void AddUpgrade(SceneObject& values, ItemInfoPanel<Gear>& info) {
  auto& panel = Part(values, "Upgrade", kSub).Add<UpgradePanel<Gear>>();
  info.infoUpgrade = &panel;
  constexpr bool isWeapon = std::is_same_v<Gear, WeaponGear>;
  SceneObject& progress = Part(panel.Owner(), "Progress");
  SceneObject& needed = Line(progress, isWeapon ? "Sprites/star" : "Sprites/gear", Look::kFaintText,
                             isWeapon ? "equipment_skill" : "equipment_collect");
  // Only weapons get a number at the end of the line. For other gear progressText stays unset, and
  // the words keep the full width because ValueOf isn't called.
  if (isWeapon) panel.progressText = &ValueOf(needed);
  panel.progressSection = &progress;
  panel.upgradeValueText = AddNextLevel(progress, panel);

  SceneObject& ready = Part(panel.Owner(), "Ready");
  Line(ready, "Sprites/arrow_up", Look::kGood, "equipment_ready");
  panel.readySection = &ready;
  panel.readyUpgradeValueText = AddNextLevel(ready, panel);

  SceneObject& highest = Part(panel.Owner(), "Highest");
  Line(highest, "Sprites/star", Look::kGold, "equipment_highest_level");
  panel.maximumUpgradeLevel = &highest;
  AddRunning(panel);
}

// --- the complete panel ---

// Makes a click on a tab open its part. The controllers do this, too, by calling the tab's Click().
void Link(ToggleButton& tab, ToggleButton& other, TabsController& parts, SceneObject& part) {
  // The lambda holds references, so both tabs and the parts have to live as long as this tab can
  // be clicked. Setting both toggles here keeps exactly one of them on, even if the open tab is
  // clicked again.
  tab.OnClick.Add([&tab, &other, &parts, &part] {
    tab.SetIsOn(true);
    other.SetIsOn(false);
    parts.ToggleTab(part);
  });
}

ToggleButton& AddTab(SceneObject& side, const std::string& name, Anchor anchor, const std::string& key) {
  SceneObject& object = side.AddChild(name);
  auto& tab = ToggleButton::Build(object);
  tab.place = {anchor, {0, 0}, {kColumn, kTab}};
  GiveSound(tab);
  // The plates belong to the two toggle states, whereas the label is added to the tab itself and
  // so needs no second copy for the open state.
  Ground(*tab.isOffState, "Plate", Place(), Look::kButton);
  Ground(*tab.isOnState, "Plate", Place(), kOpenTab);
  Localized(object, "Label", Place::Fill({.left = 12, .right = 12}), key, kButtonText);
  return tab;
}

// Info is the weapon or armour panel class. The bars are only read while the rows are built, so
// the span needn't outlive the call.
template <class Info>
ItemPanel<Info> AddPanel(SceneObject& page, const std::string& ratingKey, std::span<const Value> bars) {
  SceneObject& side = Part(page, "Side", RightArea(Columns(2)));
  auto& info = side.Add<Info>();
  ToggleButton& valuesTab = AddTab(side, "InfoToggleButton", Anchor::TopLeft, "equipment_values");
  ToggleButton& skinsTab = AddTab(side, "SkinsToggleButton", Anchor::TopRight, "equipment_skins");
  // Has to agree with the cards below: the values tab starts on, and the skins card starts hidden.
  // Changing one without the other would open the page with the wrong tab lit.
  valuesTab.initialValue = true;

  // The cards begin 96 + 16 = 112 below the top, just under the tabs.
  auto& parts = Part(side, "Parts", Place::Fill({.top = kTab + kBetween})).Add<TabsController>();
  SceneObject& values = Plate(parts.Owner(), "Values", Place()).Owner();
  SceneObject& skins = Plate(parts.Owner(), "Skins", Place()).Owner();
  skins.SetActive(false);
  Link(valuesTab, skinsTab, parts, values);
  Link(skinsTab, valuesTab, parts, skins);

  AddName(values, info);
  AddRating(values, info, ratingKey);
  // Rows are 57 high and 70 apart. A gun's four start at 142, 212, 282 and 352, so the last ends
  // at 409.
  for (std::size_t i = 0; i < bars.size(); ++i)
    info.parameters.push_back(AddValue(values, bars[i], 142 + 70 * static_cast<float>(i)));
  SceneObject& hint = Part(values, "TournamentHint", kSub);
  Line(hint, "Sprites/trophy", Look::kGold, "equipment_tournament");
  info.tournamentHint = &hint;

  // Anchored at the bottom with height 0; FitToContent then lets it grow upwards. A second visible
  // button in it would start at 20 + kFinger + 16, exactly where kSub starts, and cover the lower
  // part of the panel shown there.
  SceneObject& column = Part(values, "Actions", {{0, 0}, {1, 0}, {0.5f, 0}, {0, kLowest}, {-2 * kPad, 0}});
  const auto stack = [](SceneObject& object) {
    object.Add<Column>().spacing = kBetween;
    object.Add<FitToContent>().width = false;
  };
  stack(column);
  // The page's own buttons go into this inner column, which comes before Build. That keeps Build
  // lowest however many buttons the page adds later.
  SceneObject& actions = Part(column, "Page", {Anchor::TopLeft, {0, 0}, {kAction.size.x, 0}});
  stack(actions);
  Button& build = PlainButton(column, "btnBuild", kAction, "equipment_build", Look::kAccent);
  GiveSound(build, "reward");

  info.infoLocked = &AddLocked(values);
  AddBlueprints(values, build.Owner(), info);
  AddUpgrade(values, info);
  info.skinsController = &AddSkins(skins);
  // The state is the whole tab, so items without skins can lose the tab and not just the card
  // behind it.
  info.skinsAvailableState = &skinsTab.Owner();
  info.skinsBadgeNew = &News(skinsTab.Owner());
  // The result holds only references into the scene. It can be copied freely but must not be used
  // after the page is gone.
  return {info, valuesTab, skinsTab, actions};
}

}

// Blades show damage alone; range, rounds and reload are left out by taking one entry of
// kGunValues.
ItemPanel<CurrentWeaponInfoPanel> AddWeaponPanel(SceneObject& page, bool isMelee) {
  return AddPanel<CurrentWeaponInfoPanel>(page, "equipment_damage_per_second",
                                          std::span(kGunValues).first(isMelee ? 1 : kGunValues.size()));
}

ItemPanel<CurrentArmorInfoPanel> AddArmorPanel(SceneObject& page) {
  const auto panel = AddPanel<CurrentArmorInfoPanel>(page, "equipment_defence", kDefence);
  // Armour has one row, which ends at 142 + 57 = 199, so the description at 236 clears it by 37. A
  // second entry in kDefence would start at 212 and run into it.
  const Place place{{0, 1}, {1, 1}, {0.5f, 1}, {0, -236}, {-2 * kPad, 160}};
  // The path repeats the names given in AddPanel. Renaming "Parts" or "Values" there would break
  // this lookup.
  Text& words =
      Localized(*panel.info.Owner().FindChild("Parts/Values"), "Description", place, "", 32, Anchor::TopLeft);
  words.wraps = true;
  words.color = Look::kFaintText;
  panel.info.description = words.Get<LocalizationTextUI>();
  return panel;
}

void AddDeeds(SceneObject& middle, CurrentWeaponInfoPanel& info, bool isMelee) {
  // Starts 112 above the bottom, 16 over the statistics, which are 96 high.
  Text& words = Localized(middle, "Description", {{0, 0}, {1, 0}, {0.5f, 0}, {0, 112}, {-20, 88}}, "", 32);
  words.wraps = true;
  words.color = Look::kFaintText;
  info.description = words.Get<LocalizationTextUI>();
  SceneObject& deeds = Part(middle, "Deeds", {{0, 0}, {1, 0}, {0.5f, 0}, {0, 0}, {0, 96}});
  info.deeds = &deeds;
  const auto add = [&deeds](const char* key, int column) {
    // Divides the width into thirds: column 1 reaches from 1/3 to 2/3. A fourth statistic would
    // need another divisor, or it would lie outside the row.
    const float from = static_cast<float>(column) / 3, to = static_cast<float>(column + 1) / 3;
    SceneObject& cell = Part(deeds, key, {{from, 0}, {to, 1}, {0.5f, 0.5f}, {0, 0}, {0, 0}});
    Localized(cell, "Name", {{0, 0}, {1, 0}, {0.5f, 0}, {0, 0}, {-8, 40}}, key).color = Look::kFaintText;
    return Ref<Text>(&Caption(cell, "Value", {{0, 1}, {1, 1}, {0.5f, 1}, {0, 0}, {0, 52}}, "", 42));
  };
  info.killsNumberText = add("equipment_kills", 0);
  info.shotsNumberText = add(isMelee ? "equipment_strikes" : "equipment_shots", 1);
  info.accuracyValueText = add("equipment_accuracy", 2);
}
