#include "game/framework/core/touch_controls.h"
#include "content/match/screen/match_look.h"
#include "content/match/screen/screen.h"
#include "game/framework/core/virtual_input.h"
#include "game/match/player/player_controls_controller.h"
#include "game/widgets/item_widgets.h"

using MatchLook::Picture;

namespace {

// With the default sensitivity, one pixel turns the player by 0.1 degrees.
constexpr float kLookShare = 0.025f;
// Transparent enough to see the match. The dark background keeps the controls visible in front of snow.
constexpr Color kGround{0, 0, 0, 0.25f}, kRim{1, 1, 1, 0.75f}, kSign{1, 1, 1, 0.9f};
constexpr Color kDisc{0, 0, 0, 0.55f};  // behind icons, some of which are dark

void AddStick(SceneObject& thumbs) {
  auto& stick = thumbs.AddChild("Stick").Add<TouchStick>();
  stick.place = {Anchor::BottomLeft, {96, 96}, {288, 288}};
  stick.radius = 100;
  Picture(stick.Owner(), "Ground", Place(), "Sprites/circle", kGround);
  Picture(stick.Owner(), "Rim", Place(), "Sprites/ring", kRim);
  stick.handle =
      &Picture(stick.Owner(), "Handle", {Anchor::Center, {}, {110, 110}}, "Sprites/circle", kRim).Owner();
}

// Adds a round button. `middle` is the distance of its middle from the bottom right corner of the screen.
SceneObject& AddButton(SceneObject& thumbs, const std::string& control, Vec2 middle, float size,
                       const std::string& sign) {
  auto& button = thumbs.AddChild(control).Add<TouchButton>();
  button.Name = control;
  button.place = {{1, 0}, {1, 0}, {0.5f, 0.5f}, {-middle.x, middle.y}, {size, size}};
  Picture(button.Owner(), "Ground", Place(), "Sprites/circle", kDisc);
  Picture(button.Owner(), "Rim", Place(), "Sprites/ring", kRim);
  Picture(button.Owner(), "Sign", {Anchor::Center, {}, Vec2(size * 0.6f)}, sign, kSign);
  return button.Owner();
}

}

void AddTouchControls(SceneObject& screen) {
  SceneObject& page = screen.AddChild("Controls");
  page.AddChild("Look").Add<TouchPad>().sensitivity = kLookShare;

  // Only needed for touch input, not for mouse and keyboard.
  SceneObject& thumbs = page.AddChild("Thumbs");
  thumbs.SetActive(CrossPlatformInputManager::Active() == CrossPlatformInputManager::Source::Touch);
  AddStick(thumbs);
  AddButton(thumbs, "Jump", {331, 205}, 120, "Sprites/arrow_up");
  AddButton(thumbs, "Reload", {160, 105}, 116, "Sprites/reload");
  AddButton(thumbs, "SuperRun", {150, 480}, 116, "Sprites/sprint");
  AddButton(thumbs, "Reverse", {440, 105}, 110, "Sprites/turn_around");

  auto& controls = page.Add<PlayerControlsController>();
  controls._btnFire = &AddButton(thumbs, "Attack", {160, 290}, 176, "Sprites/crosshair");
  controls._btnGrenade = &AddButton(thumbs, "AttackGrenade", {300, 490}, 126, "Images_Items/image_grenade");
  controls._btnRotateToAttacker =
      &AddButton(thumbs, "RotateToAttacker", {460, 424}, 110, "Sprites/turn_to_attacker");
  controls._btnMeleeAttack =
      &AddButton(thumbs, "AttackMelee", {331, 350}, 120, "Images_Items/image_melee_ks_knife_01");
  controls._btnMeleeAttack->FindChild("Sign")->Add<PreviewIcon>();
  controls._btnMeleeAttack->Add<MeleeButtonAutoPosition>().fireButton = controls._btnFire;
}
