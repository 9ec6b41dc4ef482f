/*
 * Builds hints that switch between keyboard and gamepad while they are shown. AddKeyLine divides a
 * line into columns and puts two signs into each, one per device, above a translated text. AddSign
 * picks the form of a sign by its name: a mouse, a directional pad or a key cap. ShowForDevice
 * then gives the column a component that compares the device in use with what is visible in each
 * frame.
 */
#include "content/keys.h"

#include "engine/input/input.h"
#include "game/framework/core/virtual_input.h"

namespace {

class DevicesChoice : public Component {
 public:
  Ref<SceneObject> keys, gamepad;

  void Show() const {
    keys->SetActive(!Input::WithGamepad());
    gamepad->SetActive(Input::WithGamepad());
  }

 private:
  void WhenEnabled() override {
    // This may run before ShowForDevice has set the two objects. ShowForDevice calls Show itself
    // afterwards.
    if (keys) Show();
  }
  void EachFrame() override {
    // Only a change of device leads to a switch. The state of `keys` isn't looked at, so both
    // objects must be changed together, as Show does.
    if (gamepad->ActiveSelf() != Input::WithGamepad()) Show();
  }
};

struct Control {
  // `text` is the key of the translation and also names the column.
  const char *key, *button, *text;
  float width = 1;  // relative to the other keys in its line; wide enough for the longest translation
};
constexpr Control kUsual[]{{"Space", "A", "key_jump"},   {"Shift", "LS", "key_sprint"},
                           {"R", "X", "key_reload"},     {"Mouse", "LT", "key_aim"},
                           {"G", "LB", "key_grenade"},   {"H", "Y", "key_heal"},
                           {"Tab", "Back", "key_scores"}};
constexpr Control kRare[]{{"C", "Down", "key_crouch", 0.92f},       {"V", "B", "key_melee"},
                          {"K", "Left", "key_call_med_kit", 1.24f}, {"J", "Right", "key_call_ammo", 1.36f},
                          {"F", "RB", "key_face_attacker", 1.14f},  {"X", "RS", "key_turn_around", 1.16f}};
constexpr Vec2 kMiddle{0, 26};  // middle of the key, above its text

// Converts a key of a US keyboard to what the player's keyboard shows in the same position.
std::string OnKeyboard(const std::string& key) {
  // Single characters must be capital letters, as the distance from 'A' is used as the Key: "C"
  // gives 2. Longer names such as "Space" stay as they are.
  return key.size() == 1 ? Input::LetterOn(static_cast<Key>(key.front() - 'A')) : key;
}

// Adds the directional pad of a gamepad, with the pressed direction highlighted.
SceneObject& AddCross(SceneObject& parent, const std::string& name, Vec2 arm) {
  constexpr float kArm = Pieces::kKey / 3;
  SceneObject& cross = parent.AddChild(name);
  PlaceOf(cross) = {Anchor::Center, kMiddle, {Pieces::kKey, Pieces::kKey}};
  Pieces::Ground(cross, "Across", {Anchor::Center, {0, 0}, {3 * kArm, kArm}}, Look::kFaintText);
  Pieces::Ground(cross, "Upright", {Anchor::Center, {0, 0}, {kArm, 3 * kArm}}, Look::kFaintText);
  // `arm` is a unit step from the middle, so {0, -1} marks the lower third of the cross.
  Pieces::Ground(cross, "Pressed", {Anchor::Center, arm * kArm, {kArm, kArm}}, Look::kAccent);
  return cross;
}

SceneObject& AddSign(SceneObject& column, const std::string& name) {
  using namespace Pieces;
  constexpr float kLongKey = 130;
  if (name == "Mouse")
    return Picture(column, name, {Anchor::Center, kMiddle, {kKey, kKey}}, "Sprites/mouse_right").Owner();
  if (name == "Down") return AddCross(column, name, {0, -1});
  if (name == "Left") return AddCross(column, name, {-1, 0});
  if (name == "Right") return AddCross(column, name, {1, 0});
  // Names of up to two characters, such as "LS", fit on a square key. "Tab" and "Back" get the
  // long one.
  return KeyCap(column, name, kMiddle, name.size() > 2 ? kLongKey : kKey).Owner();
}

}

bool Pieces::OnTouchScreen() {
  return CrossPlatformInputManager::Active() == CrossPlatformInputManager::Source::Touch;
}

void Pieces::ShowForDevice(SceneObject& keys, SceneObject& gamepad) {
  // The component belongs to the parent, which stays active whichever of the two is hidden.
  auto& choice = keys.Parent()->Add<DevicesChoice>();
  choice.keys = &keys;
  choice.gamepad = &gamepad;
  // Needed at once: if both objects start active while a gamepad is in use, EachFrame sees no
  // difference and wouldn't hide the keys.
  choice.Show();
}

Image& Pieces::KeyCap(SceneObject& parent, const std::string& letters, Vec2 middle, float width) {
  Image& cap = Ground(parent, letters, {Anchor::Center, middle, {width, kKey}}, Look::kText);
  Text& text =
      Label(cap.Owner(), "Letters", Place(), letters, letters.size() > 1 ? kSmallest : 40, Anchor::Center);
  text.color = Look::kGround;
  return cap;
}

void Pieces::AddKeyLine(SceneObject& parent, const Place& place, KeyLine which) {
  const bool isUsual = which == KeyLine::Usual;
  // The two arrays differ in length and thus in type, so one is converted explicitly to give both
  // branches the type span.
  const std::span<const Control> controls = isUsual ? std::span<const Control>(kUsual) : kRare;
  SceneObject& line = parent.AddChild(isUsual ? "UsualKeys" : "RareKeys");
  PlaceOf(line) = place;
  float all = 0, left = 0;
  for (const Control& control : controls) all += control.width;
  for (const auto& [key, button, text, width] : controls) {
    // The widths of the rare keys add up to 6.82, so "C" with 0.92 gets about 13% of the line. The
    // shares add up to 1, whatever the widths are.
    const float share = width / all;
    SceneObject& column = line.AddChild(text);
    PlaceOf(column) = {{left, 0}, {left + share, 1}, {0.5f, 0.5f}, {0, 0}, {0, 0}};
    left += share;
    // Only the keyboard's name depends on the layout. It is looked up once, when the line is
    // built.
    ShowForDevice(AddSign(column, OnKeyboard(key)), AddSign(column, button));
    Localized(column, "Text", {{0, 0}, {1, 0}, {0.5f, 0}, {0, 0}, {-8, 44}}, text);
  }
}
