// The buttons for medikits and grenades.
#include "content/match/screen/hud.h"
#include "content/match/screen/match_look.h"
#include "engine/input/input.h"
#include "game/framework/core/touch_controls.h"
#include "game/framework/core/virtual_input.h"
#include "game/match/hud/hud.h"
#include "game/match/hud/slot_view.h"
#include "game/widgets/gameplay_timer.h"

using namespace MatchLook;

namespace {

constexpr int kHealingSeconds = 5;

// `name` is just the name of the scene object, while `control` is the input that the button stands
// for.
TouchButton& AddConsumableButton(SceneObject& parent, const std::string& name, const std::string& control) {
  auto& button = Child<TouchButton>(parent, name);
  button.Name = control;
  return button;
}

// `slot` names the supply that is counted, `picture` goes without its folder, and `key` and
// `button` are the labels for keyboard and gamepad.
struct Consumable {
  std::string slot, picture, key, button;
};

SlotView& AddCounter(SceneObject& object, const std::string& slot) {
  auto& counter = object.Add<SlotView>();
  counter.slotName = slot;
  counter.labelValue =
      &Caption(object, "Count", {Anchor::BottomRight, {-10, 2}, {60, 44}}, "0", 38, Anchor::BottomRight);
  return counter;
}

SceneObject& AddControl(SceneObject& look, const std::string& key) {
  Text& text = Caption(look, key, {Anchor::TopLeft, {10, -4}, {60, 40}}, key, kSmallest, Anchor::Left);
  text.color = Look::kFaintText;
  return text.Owner();
}

// Adds one state of a button, with its own counter.
SlotView& AddLook(SceneObject& button, const std::string& name, const Consumable& what, Color plate,
                  float opacity) {
  SceneObject& look = Plate(button, name, Place(), plate).Owner();
  Picture(look, "Picture", Place::Fill({.left = 16, .right = 16, .top = 12, .bottom = 20}),
          "Images_Items/" + what.picture, Color::White.WithAlpha(opacity));
  // The hints are created only with hardware input, and the source is checked once, while the
  // button is built. Both hints lie in the same corner, so ShowForDevice receives them as a pair.
  if (CrossPlatformInputManager::Active() == CrossPlatformInputManager::Source::Hardware) {
    ShowForDevice(AddControl(look, what.key), AddControl(look, what.button));
  }
  return AddCounter(look, what.slot);
}

// Both counters get the same two objects, so either of them can switch between the states. The two
// looks must therefore exist before this call.
void Pair(SlotView& enabled, SlotView& disabled) {
  for (SlotView* one : {&enabled, &disabled}) {
    one->enableState = &enabled.Owner();
    one->disableState = &disabled.Owner();
  }
  enabled.Owner().SetActive(false);  // until the number of supplies is known
}

// Adds a ring that empties. `look` is the part of the button that is shown until then.
GameplayTimer& DrainingRing(SceneObject& look, int seconds, Color color) {
  // The timer below is added to `look` and not to the ring, so it belongs to the part that is
  // shown and hidden as a whole.
  Image& ring = Picture(look, "Ring", Place::Fill({.left = 8, .right = 8, .top = 8, .bottom = 8}),
                        "Sprites/ring", color);
  ring.fillFrom = Image::Fill::Around;
  auto& timer = look.Add<GameplayTimer>();
  timer.progressImage = &ring;
  timer.InitialValue = seconds;
  look.SetActive(false);
  return timer;
}

}

// This counter stands alone: it isn't given to Pair, so no enableState or disableState is set for
// it here.
void AddGrenadeCount(SceneObject& button) {
  const Place beside{Anchor::BottomRight, {14, -12}, {62, 46}};  // next to the round icon
  AddCounter(Plate(button, "Left", beside).Owner(), "Grenade");
}

TouchButton& AddGrenadeButton(SceneObject& parent) {
  const Consumable grenade{"Grenade", "image_grenade", Input::LetterOn(Key::G), "LB"};
  auto& button = AddConsumableButton(parent, "GrenadeButton", "AttackGrenade");
  // Both looks have the same plate; None just fades the picture to 35%.
  Pair(AddLook(button.Owner(), "Any", grenade, kPlate, 1),
       AddLook(button.Owner(), "None", grenade, kPlate, 0.35f));
  return button;
}

// The button has four looks, each with its own counter, of which only Any and None are paired.
// When this function returns, None is the only active one: Pair hides Any, UseMe is hidden here
// and DrainingRing hides Healing.
TouchButton& AddMedKitButton(SceneObject& parent) {
  const Consumable medKit{"MedKit", "image_medikit", Input::LetterOn(Key::H), "Y"};
  auto& button = AddConsumableButton(parent, "MedKitButton", "MedKit");
  auto& state = button.Owner().Add<MedKitButtonController>();
  auto& usual = AddLook(button.Owner(), "Any", medKit, kPlate, 1);
  auto& none = AddLook(button.Owner(), "None", medKit, kPlate, 0.35f);
  Pair(usual, none);
  state.defaultState = &usual.Owner();
  state.disableState = &none.Owner();
  state.needtouseState = &AddLook(button.Owner(), "UseMe", medKit, WithOpacity(Look::kBad, 0.85f), 1).Owner();
  state.needtouseState->SetActive(false);

  SceneObject& healing = AddLook(button.Owner(), "Healing", medKit, kPlate, 0.5f).Owner();
  state.activeState = &healing;
  state.activeStateTimer = &DrainingRing(healing, kHealingSeconds, Look::kGood);
  return button;
}
