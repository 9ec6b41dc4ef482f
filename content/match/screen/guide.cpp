#include "content/match/screen/guide.h"

#include "content/match/screen/match_look.h"
#include "engine/input/input.h"
#include "engine/storage/picture.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/widget_animator.h"
#include "game/framework/texts/localization_text.h"
#include "game/match/camera_fade.h"
#include "game/match/tutorial/tutorial_pointers.h"

using namespace MatchLook;

namespace {

constexpr float kKeyGap = 8;
constexpr float kHelpWidth = 460, kHelpHeight = 270;
constexpr Vec2 kPicture{0, 42};  // distance between the middle of the picture and that of the help
const Place kHand{Anchor::Center, kPicture, {150, 150}};
// The same colour as the ring on the ground and the rims of the targets.
constexpr Color kRing{1, 0.78f, 0.28f, 1};

std::string ForDevice(const std::string& key) {
  return key + (OnTouchScreen() ? "_touch" : "_keys");
}

// --- the banner ---

// Adds the banner with the current hint. When the hint changes, "Switch" fades the old text out first.
void AddBanner(SceneObject& guide, CutScene_Tutor::part_Base_Source& source) {
  Image& banner = Plate(guide, "TopHint", {Anchor::Top, {0, -36}, {1040, 104}}, kNamePlate);
  Plate(banner.Owner(), "Line", {Anchor::BottomLeft, {0, 0}, {1040, 6}}, kRing);
  auto& group = banner.With<CanvasGroup>();
  Text& text = Localized(banner.Owner(), "Text", Place::Fill({.left = 32, .right = 32}), "tutor_look", 40);
  auto& shade = text.With<CanvasGroup>();
  auto& moves = banner.With<WidgetAnimator>();
  moves.Add("Switch", {.seconds = 0.8f,
                       .show = [&shade](float progress) { shade.opacity = std::abs(1 - 2 * progress); }});
  moves.Add(
      "Ending",
      {.seconds = 1.4f, .show = [&group](float progress) { group.opacity = 1 - progress; }, .leadsIn = true});
  banner.Owner().SetActive(false);
  source.TopHint = &moves;
  source.TopHintText = text.Get<LocalizationTextUI>();
}

SceneObject& AddPraise(SceneObject& guide) {
  SceneObject& praise = Plate(guide, "Praise", {Anchor::Center, {0, 180}, {760, 170}}, kNamePlate).Owner();
  Localized(praise, "Text", Place::Fill({.left = 32, .right = 32}), "tutor_done", Look::kTitle).color = kRing;
  praise.SetActive(false);
  return praise;
}

// --- marks ---

OnScreenTargetCanvas& AddMark(SceneObject& guide, const std::string& name) {
  Image& mark = Picture(guide, name, {Anchor::Center, {}, {72, 72}}, "Sprites/mark", kRing);
  mark.place.pivot = {0.5f, 0};  // the tip of the arrow
  return mark.Owner().Add<OnScreenTargetCanvas>();
}

OffScreenTargetCanvas& AddEdgePointer(SceneObject& guide) {
  Image& arrow = Picture(guide, "EdgePointer", {Anchor::Center, {}, {130, 130}}, "Sprites/arrow_up", kRing);
  arrow.SetEnabled(false);
  auto& pointer = arrow.Owner().Add<OffScreenTargetCanvas>();
  pointer.OffsetScreen = 0.8f;
  pointer.lowest = -30;   // above the player's own hands and the help in the corners
  pointer.highest = 140;  // below the hint and the map
  for (const char* sprite : {"arrow_up", "sprint"})
    pointer.AnimSprite.push_back(Resources::Load<Sprite>(std::string("Textures/GUI/Sprites/") + sprite));
  return pointer;
}

// --- keys and fingers ---

// Adds the keys W, A, S and D, or those in their position, around `middle`. They take up 3 x 2 keys.
void AddWalkingKeys(SceneObject& parent, Vec2 middle) {
  constexpr float kStep = kKey + kKeyGap;
  KeyCap(parent, Input::LetterOn(Key::W), middle + Vec2(0, kStep / 2));
  KeyCap(parent, Input::LetterOn(Key::A), middle + Vec2(-kStep, -kStep / 2));
  KeyCap(parent, Input::LetterOn(Key::S), middle + Vec2(0, -kStep / 2));
  KeyCap(parent, Input::LetterOn(Key::D), middle + Vec2(kStep, -kStep / 2));
}

// Adds a picture of a gamepad, with the stick to use highlighted.
void AddGamepad(SceneObject& parent, float side) {
  constexpr float kSize = 190;
  constexpr Vec2 kStick{0.14f, -0.06f};  // distance from the middle of the picture, relative to its size
  Picture(parent, "Gamepad", {Anchor::Center, kPicture, {kSize, kSize}}, "Sprites/gamepad");
  const Vec2 stick = kPicture + kStick * Vec2(side, 1) * kSize;
  Picture(parent, "Stick", {Anchor::Center, stick, {34, 34}}, "Sprites/circle", kRing);
}

void AddSidewaysArrows(SceneObject& parent) {
  for (const float side : {-1.0f, 1.0f}) {
    Picture(parent, side < 0 ? "Left" : "Right", {Anchor::Center, kPicture + Vec2(side * 140, 0), {70, 70}},
            side < 0 ? "Sprites/arrow_left" : "Sprites/arrow_right", kRing);
  }
}

// Adds a help panel. Its opacity pulses, so that players notice it among moving things.
SceneObject& AddHelp(SceneObject& guide, const std::string& name, Anchor corner, Vec2 position) {
  Image& help = Plate(guide, name, {corner, position, {kHelpWidth, kHelpHeight}});
  auto& group = help.With<CanvasGroup>();
  auto& moves = help.With<WidgetAnimator>();
  moves.Add("Breathe", {.seconds = 1.6f, .show = [&group](float progress) {
                          group.opacity = 0.8f + 0.2f * std::cos(2 * kPi * progress);
                        }});
  moves.SetBool("Breathe", true);
  help.Owner().SetActive(false);
  return help.Owner();
}

// Adds the explanation for one device. The caller adds the picture.
SceneObject& AddWay(SceneObject& help, const std::string& key) {
  SceneObject& way = help.AddChild(key);
  Localized(way, "Text", {Anchor::Bottom, {0, 12}, {kHelpWidth - 24, 80}}, key).wraps = true;
  return way;
}

void AddWalking(SceneObject& help) {
  if (OnTouchScreen()) {
    Picture(AddWay(help, "tutor_move_touch"), "Hand", kHand, "Sprites/finger");
    return;
  }
  SceneObject &keys = AddWay(help, "tutor_move_keys"), &gamepad = AddWay(help, "tutor_move_pad");
  AddWalkingKeys(keys, kPicture);
  AddGamepad(gamepad, -1);
  ShowForDevice(keys, gamepad);
}

void AddLookingAround(SceneObject& help) {
  AddSidewaysArrows(help);
  if (OnTouchScreen()) {
    Picture(AddWay(help, "tutor_turn_touch"), "Hand", kHand, "Sprites/finger");
    return;
  }
  SceneObject &mouse = AddWay(help, "tutor_turn_keys"), &gamepad = AddWay(help, "tutor_turn_pad");
  Picture(mouse, "Hand", kHand, "Sprites/mouse");
  AddGamepad(gamepad, 1);
  ShowForDevice(mouse, gamepad);
}

// Places each help near the thumb or hand that it is about. Leaves room for the values at the bottom, which
// appear together with the gun.
void AddHelps(SceneObject& guide, CutScene_Tutor::part_Base_Source& source) {
  const float overGauges = kMargin + kStripHeight + kMargin, overStick = 400;
  SceneObject& walk =
      AddHelp(guide, "MoveHelp", Anchor::BottomLeft, {kMargin, OnTouchScreen() ? overStick : overGauges});
  SceneObject& turn = AddHelp(guide, "RotationHelp", Anchor::BottomRight, {-kMargin, overGauges});
  AddWalking(walk);
  AddLookingAround(turn);
  source.MoveHelp = &walk;
  source.RotationHelp = &turn;
}

// --- the first page: which device to use ---

SceneObject& AddDevice(SceneObject& screen) {
  SceneObject& page = Pieces::Panel(screen, "Device", Place(), Look::kVeil).Owner();
  page.SetActive(false);
  SceneObject& card = Pieces::Panel(page, "Card", {Anchor::Center, {}, {1240, 640}}).Owner();
  Text& title = Localized(card, "Title", {Anchor::Top, {0, -36}, {1140, 76}}, "tutor_device", Look::kTitle);
  title.wraps = true;
  if (OnTouchScreen()) {
    Picture(card, "Phone", {Anchor::Center, {0, 20}, {420, 420}}, "Sprites/phone");
    for (const float side : {-1.0f, 1.0f}) {
      const Place place{Anchor::Center, {side * 250, -70}, {200, 200}};
      Picture(card, side < 0 ? "LeftThumb" : "RightThumb", place, "Sprites/finger", kRing);
    }
  } else {
    AddWalkingKeys(card, {-380, 30});
    Picture(card, "Mouse", {Anchor::Center, {-60, 30}, {200, 200}}, "Sprites/mouse");
    Picture(card, "Gamepad", {Anchor::Center, {340, 30}, {300, 300}}, "Sprites/gamepad");
  }
  Localized(card, "Text", {Anchor::Bottom, {0, 130}, {1140, 50}}, ForDevice("tutor_device"), 34);
  Text& begin = Localized(card, "Begin", {Anchor::Bottom, {0, 40}, {1140, 60}}, ForDevice("tutor_begin"), 44);
  begin.color = kRing;
  return page;
}

CameraFade& AddCurtain(SceneObject& screen) {
  Image& black = Plate(screen, "Curtain", Place(), Color::Black);
  black.With<CanvasGroup>();
  return black.Owner().Add<CameraFade>();
}

}

void AddGuide(SceneObject& screen, CutScene_Tutor::part_Base_Source& source) {
  SceneObject& guide = screen.AddChild("Guide");
  guide.SetSiblingIndex(screen.FindChild("HUD")->SiblingIndex() + 1);  // behind the pause menu
  AddHelps(guide, source);
  AddBanner(guide, source);
  source.Endscreen = &AddPraise(guide);
  source.target1 = &AddMark(guide, "FirstMark");
  source.target2 = &AddMark(guide, "SecondMark");
  source.target0 = &AddEdgePointer(guide);
  source.FadeBlack = &AddCurtain(screen);
  source.ShowDevice = &AddDevice(screen);
}
