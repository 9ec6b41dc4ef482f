/*
 * Builds the display that a match draws over the arena, as one tree of objects below "HUD", and
 * connects the widgets to the controllers that fill them with values. BuildHud is the way in: it
 * adds the names first, then the surroundings that outlive the player, then the gauges. The gauges
 * hang below one object, so LocalPlayerUISwitcher can treat them as a unit. Strip hands out places
 * from left to right, so the order of the calls in AddGauges is the order on the screen. Touch
 * screens get a pause button here, other devices a grenade button in the strip.
 */
#include "content/match/screen/hud.h"

#include "content/match/screen/kill_feed.h"
#include "content/match/screen/match_look.h"
#include "content/match/screen/mini_map.h"
#include "engine/scene/template.h"
#include "game/framework/core/touch_controls.h"
#include "game/match/arena/scene_props.h"
#include "game/match/hud/color_keys.h"
#include "game/match/hud/combos.h"
#include "game/match/hud/gauges.h"
#include "game/match/hud/hud.h"
#include "game/match/hud/kill_feed_lines.h"
#include "game/match/hud/ping_view.h"
#include "game/match/player/local_player_ui_switcher.h"
#include "game/match/player/player_controls_controller.h"
#include "game/match/player/player_names.h"
#include "game/match/rules/match_components.h"
#include "game/widgets/gameplay_timer.h"

using namespace MatchLook;

namespace {

constexpr float kGap = 12, kGaugeWidth = 310;
// The pause button, ping, frame rate and recording sign derive their places from this size, so
// they move along when the map grows.
constexpr float kMapSize = 260;
constexpr int kSprintSeconds = 5, kGrenadeSeconds = 4;
constexpr float kHintSeconds = 8;

// The strip at the bottom: health, ammunition, medikits, and grenades, unless there is a touch control for
// these.
class Strip {
 public:
  // Reserves the full width before any part exists, because the strip is centred. Two gauges and
  // the medikits need 2 * (310 + 12) = 644 plus kStripHeight.
  explicit Strip(SceneObject& gauges)
      : object_(gauges.AddChild("Strip")), width_(2 * (kGaugeWidth + kGap) + kStripHeight) {
    // This condition has to match the one for the grenade button in AddGauges, or the strip is
    // off-centre by half a cell.
    if (!OnTouchScreen()) width_ += kGap + kStripHeight;
    PlaceOf(object_) = {Anchor::Bottom, {0, kMargin}, {width_, kStripHeight}};
  }
  SceneObject& Object() { return object_; }
  float Width() const { return width_; }
  // Returns the next free place and moves on, so each call uses up room even if the result is
  // dropped. The gauges start at 0 and 322, the medikits at 644. A new part also needs its width
  // added in the constructor.
  Place Next(float width) {
    const Place place{Anchor::BottomLeft, {left_, 0}, {width, kStripHeight}};
    left_ += width + kGap;
    return place;
  }

 private:
  SceneObject& object_;
  float width_, left_ = 0;
};

void AddHealth(Strip& strip) {
  SceneObject& plate = Plate(strip.Object(), "Health", strip.Next(kGaugeWidth)).Owner();
  auto& health = plate.Add<HPController>();
  health._icon = &Picture(plate, "Heart", {Anchor::TopLeft, {16, -14}, {44, 44}}, "Sprites/heart");
  health._lblCount = &Caption(plate, "Value", {Anchor::TopLeft, {64, -8}, {130, 58}}, "", 50);
  health._progress = &Bar(plate, "Bar", {Anchor::TopLeft, {14, -70}, {kGaugeWidth - 28, 20}});
  health.maxProgress = 1;
  health.normalColor = Look::kText;
  health.zeroColor = Look::kBad;

  // Armor shares the health plate but has its own object and controller. Its bar starts at 96,
  // below the health bar, which covers 70 to 90.
  auto& armor = plate.AddChild("Armor").Add<ArmorController>();
  armor._lblCount =
      &Caption(armor.Owner(), "Value", {Anchor::TopRight, {-14, -14}, {100, 46}}, "", 36, Anchor::Right);
  armor._progress = &Bar(armor.Owner(), "Bar", {Anchor::TopLeft, {14, -96}, {kGaugeWidth - 28, 14}}, kArmor);
  armor.maxProgress = 1;
  armor.normalColor = kArmor;
  armor.zeroColor = Look::kFaintText;
}

void AddRounds(Strip& strip) {
  SceneObject& plate = Plate(strip.Object(), "Rounds", strip.Next(kGaugeWidth)).Owner();
  auto& rounds = plate.Add<AmmoController>();
  rounds._weaponIcon =
      &Picture(plate, "Weapon", {Anchor::TopLeft, {10, -12}, {120, 66}}, "Images_Items/image_empty");
  rounds._lblCountCurrent = &Caption(plate, "Left", {Anchor::TopLeft, {134, -6}, {100, 76}}, "", 64);
  rounds._lblCountTotal =
      &Caption(plate, "OfClip", {Anchor::TopRight, {-12, -26}, {64, 44}}, "", kSmallest, Anchor::Right);
  rounds._lblCountTotal->color = Look::kFaintText;
  const Place bar{Anchor::TopLeft, {14, -92}, {kGaugeWidth - 28, 18}};
  rounds._progress = &Bar(plate, "Bar", bar);
  Image& reloading =
      Plate(plate, "Reloading", {Anchor::Bottom, {0, 8}, {kGaugeWidth - 28, 36}}, Look::kInset);
  Localized(reloading.Owner(), "Words", Place(), "gp_reloading");
  rounds.rechange = &reloading.Owner();
  // Belongs to the strip instead of the plate, so that it is centred above all parts. It covers 28
  // to 74 units above the strip, which leaves room for the sprint bars at 12 to 22.
  SceneObject& note = Plate(strip.Object(), "PickUp", {Anchor::Top, {0, 74}, {520, 46}}).Owner();
  rounds.pickUpNote = &Caption(note, "Words", Place(), "");
  note.SetActive(false);
}

// Adds a thin bar above the strip.
Ref<GameplayTimer> AddSprintTimer(SceneObject& gauges, const std::string& name, bool fills) {
  // Both sprint bars are put in this same place, so only one should be visible at a time.
  const float above = kMargin + kStripHeight + kGap;
  Image& bar = Bar(gauges, name, {Anchor::Bottom, {0, above}, {kGaugeWidth, 10}}, Look::kGold);
  // Bar returns the part that fills up, whose parent is the groove behind it. The timer sits on
  // the groove, so that hiding it hides both.
  SceneObject& groove = *bar.Owner().Parent();
  auto& timer = groove.Add<GameplayTimer>();
  timer.progressImage = &bar;
  timer.InitialValue = kSprintSeconds;
  timer.inverse = fills;
  groove.SetActive(false);
  return &timer;
}

// Adds the crosshair: a dot, and four lines around the area where shots land. The area changes its size, but
// not the thickness of the lines, and they keep a minimum length.
Image& AddCross(SceneObject& parent) {
  constexpr float kDot = 6, kThick = 4, kShortest = 12, kFromDot = 2;  // units
  // Distance from the middle to both ends of a line, relative to the crosshair's width.
  constexpr float kInner = 0.22f, kOuter = 0.48f;
  // Serves as the frame for the dot and lines, which are its children. Its width is the spread:
  // the lines are anchored to fractions of it and follow when it changes.
  Image& cross = Ground(parent, "Rhombus", {Anchor::Center, {0, 0}, {64, 64}}, Look::kText);
  cross.fill = 0;
  const auto add = [&cross](const char* name, Place place) {
    constexpr float kRim = 1.5f;  // units; a dark rim keeps the crosshair visible in front of snow
    // Grows the place by the rim on both sides. The light part is inset by the same amount and so
    // keeps the size that was asked for.
    place.size += 2 * kRim;
    Image& rim = Ground(cross.Owner(), name, place, Look::kInset);
    Ground(rim.Owner(), "Light", Place::Fill({kRim, kRim, kRim, kRim}), cross.tint);
  };
  add("Dot", {Anchor::Center, {0, 0}, {kDot, kDot}});
  for (const auto& [name, way] :
       {std::pair{"Left", Vec2{-1, 0}}, {"Right", {1, 0}}, {"Up", {0, 1}}, {"Down", {0, -1}}}) {
    // Anchors the line to a stretch of the frame. For "Right" this is 0.72 to 0.98 of the width;
    // for "Left" the outer end is the smaller one, 0.02, hence the min and max below.
    const Vec2 inner = 0.5f + way * kInner, outer = 0.5f + way * kOuter;
    // Added to the anchored stretch: at a width of 64, a line is 0.26 * 64 + 12 = 28.6 long.
    // Across the line there is no stretch, so it stays 4 thick.
    const Vec2 size = way.x == 0 ? Vec2{kThick, kShortest} : Vec2{kShortest, kThick};
    // Pushes the line outwards by 3 + 2 + 6 = 11. Even at a width of 0 it then covers 5 to 17 from
    // the middle and stays clear of the dot.
    const Vec2 middle = way * (kDot / 2 + kFromDot + kShortest / 2);
    add(name, {glm::min(inner, outer), glm::max(inner, outer), Vec2{0.5f}, middle, size});
  }
  return cross;
}

void AddCrossHair(SceneObject& gauges) {
  SceneObject& root = gauges.AddChild("CrossHair");
  PlaceOf(root) = {Anchor::Center, {0, 0}, {100, 100}};
  auto& view = root.Add<CrossHairView>();
  view.rhombus = &AddCross(root);
  view._loo = &Picture(root, "Ring", {Anchor::Center, {0, 0}, {28, 28}}, "Sprites/ring",
                       Color::White.WithAlpha(0.85f));
  root.Add<CrossHairController>().SetView(view);
}

// Adds the values that are shown while the local player is alive.
SceneObject& AddGauges(SceneObject& hud, GamePlayHUDController& controller) {
  SceneObject& gauges = hud.AddChild("Gauges");
  Strip strip(gauges);
  AddHealth(strip);
  AddRounds(strip);
  // The button creates itself without knowing the strip, and gets its place afterwards. This has
  // to follow health and rounds to end up to their right.
  auto& medKits = AddMedKitButton(strip.Object());
  medKits.place = strip.Next(kStripHeight);
  // Finds the controller that AddHealth has put on its plate, so AddHealth must have run before.
  // The result isn't checked for null.
  strip.Object().GetBelow<HPController>(true)->medKitButtonController = medKits.Get<MedKitButtonController>();
  if (!OnTouchScreen()) AddGrenadeButton(strip.Object()).place = strip.Next(kStripHeight);

  controller.EnergyTimer = AddSprintTimer(gauges, "Energy", false);
  controller.EnergyCooldownTimer = AddSprintTimer(gauges, "EnergyCooldown", true);
  controller.GrenadeTimer =
      &RingTimer(gauges, "GrenadeTimer", {Anchor::Center, {0, 0}, {240, 240}}, kGrenadeSeconds);
  AddCrossHair(gauges);
  return gauges;
}

TouchButton& AddPauseButton(SceneObject& panel) {
  Image& plate = Plate(panel, "PauseButton",
                       {Anchor::TopLeft, {kMargin + kMapSize + kGap, -kMargin}, {kFinger, kFinger}});
  auto& button = plate.With<TouchButton>();
  button.Name = "Pause";
  for (const float side : {-1.0f, 1.0f}) {
    // Two bars, each 16 wide and centred 16 from the middle, leave a gap of 16 between them.
    Plate(plate.Owner(), side < 0 ? "Left" : "Right", {Anchor::Center, {side * 16, 0}, {16, 56}},
          Look::kText);
  }
  return button;
}

// While the player is dead, hides the controls for the thumbs, if there are any, and stops the mouse or
// finger from turning the view. Hides the controls as a whole, because some are hidden for other reasons.
void LinkTouchControls(const SceneObject& page, LocalPlayerUISwitcher& switcher) {
  const auto* controls = page.GetBelow<PlayerControlsController>(true);
  if (controls && controls->_btnGrenade) AddGrenadeCount(*controls->_btnGrenade);
  if (auto* pad = page.GetBelow<TouchPad>(true)) switcher.controllers.emplace_back(pad);
  SceneObject* thumbs = page.FindChild("Thumbs");
  // A group that is already inactive isn't handed over, so the switcher has no say in whether it
  // is shown.
  if (thumbs && thumbs->ActiveSelf()) switcher.gameObjects.emplace_back(thumbs);
}

// Call this first, so that everything else covers the names.
void AddPlayerNames(SceneObject& hud) {
  SceneObject& names = hud.AddChild("PlayerNames");
  PlaceOf(names) = Place();
  names.Add<PlayerNames>().playerNamePrefab = std::make_shared<Template>([](SceneObject& root) {
    PlaceOf(root) = {Anchor::Center, {0, 0}, {400, 44}};
    PlayerName(root, "Name", Place(), kSmallest, Anchor::Center).color = ColorKeys::MyTeamColor;
  });
}

// Adds a hint that new players see once, in their training matches.
void AddTrainingHint(SceneObject& hud) {
  // Starts hidden and waits for other code to show it; HideAfter then takes it away again.
  SceneObject& hint = Plate(hud, "TrainingHint", {Anchor::Top, {0, -242}, {460, 50}}, kNamePlate).Owner();
  hint.SetActive(false);
  hint.Add<HideAfter>().seconds = kHintSeconds;
  Localized(hint, "Words", Place(), "gp_training_match");
}

// Adds the frame rate below the ping.
void AddFrameRate(SceneObject& panel) {
  // The ping starts 6 below the map and is 42 high, so an offset of 54 leaves another gap of 6.
  SceneObject& rate =
      Plate(panel, "FrameRate", {Anchor::TopLeft, {kMargin, -kMargin - kMapSize - 54}, {190, 42}}).Owner();
  Text& value = Caption(rate, "Value", Place(), "");
  value.rich = true;
  rate.Add<kv_FrameRate>().TextUI = &value;
}

// Adds the parts that stay visible after the player's death.
void AddSurroundings(SceneObject& hud, GamePlayHUDView& view) {
  SceneObject& panel = hud.AddChild("PanelBottom");
  AddMiniMap(panel, {Anchor::TopLeft, {kMargin, -kMargin}, {kMapSize, kMapSize}});
  if (OnTouchScreen()) view.PauseButton = &AddPauseButton(panel);
  SceneObject& ping =
      Plate(panel, "Ping", {Anchor::TopLeft, {kMargin, -kMargin - kMapSize - 6}, {140, 42}}).Owner();
  ping.Add<PingView>().PingText = &Caption(ping, "Value", Place(), "");
  // Read once, while the display is built. Changing the setting later neither adds nor removes the
  // plate here.
  if (kv_FrameRate::isShown) AddFrameRate(panel);
}

}

GamePlayHUDController& BuildHud(SceneObject& screen) {
  SceneObject& hud = screen.AddChild("HUD");
  AddPlayerNames(hud);
  auto& view = hud.Add<GamePlayHUDView>();
  auto& controller = hud.Add<GamePlayHUDController>();
  // The view is still empty at this point. The calls below fill in its fields.
  controller.SetView(view);
  AddSurroundings(hud, view);
  view.KillFeedController = &AddKillFeed(hud);
  view.CombosController = &AddCombos(hud);
  AddTrainingHint(hud);
  view.ReplayKitIndicator =
      &Picture(hud, "Recording",
               {Anchor::TopLeft, {kMargin + kMapSize - 34, -kMargin - kMapSize - 10}, {30, 30}},
               "Sprites/circle", Look::kBad)
           .Owner();
  auto& switcher = hud.Add<LocalPlayerUISwitcher>();
  // Assigns the whole list, so it must come before LinkTouchControls, which appends to it. The
  // other way round, the thumbs' controls would be lost from the list.
  switcher.gameObjects = {&AddGauges(hud, controller)};
  // The controls have to exist by now, since they are looked up only once. A screen without them
  // simply skips this step.
  if (const SceneObject* controls = screen.FindChild("Controls")) LinkTouchControls(*controls, switcher);
  return controller;
}
