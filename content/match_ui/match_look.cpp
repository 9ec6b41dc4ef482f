/*
 * Makes the small pieces that the match's pages share, and swaps hints between keys and gamepad.
 * For the swap, ShowForDevice puts a DevicesChoice on the parent of the keys' hint, which compares
 * the input device with what is shown in each frame.
 */
#include "content/match_ui/match_look.h"

#include "engine/input/input.h"
#include "game/framework/core/virtual_input.h"
#include "game/match_ui/gameplay_timer.h"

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
    // Add may enable the component before ShowForDevice has set its references, so they can still
    // be null here.
    if (keys) Show();
  }
  void EachFrame() override {
    // Switches the objects only when the device has changed, not in every frame.
    if (gamepad->ActiveSelf() != Input::WithGamepad()) Show();
  }
};

}

bool MatchLook::OnTouchScreen() {
  return CrossPlatformInputManager::Active() == CrossPlatformInputManager::Source::Touch;
}

void MatchLook::ShowForDevice(SceneObject& keys, SceneObject& gamepad) {
  // The component sits on the parent, because hiding the keys' hint would otherwise stop the
  // component that has to bring it back.
  auto& choice = keys.Parent()->Add<DevicesChoice>();
  choice.keys = &keys;
  choice.gamepad = &gamepad;
  choice.Show();
}

Image& MatchLook::Plate(SceneObject& parent, const std::string& name, const Place& place, Color color) {
  return Ground(parent, name, place, color);
}

GameplayTimer& MatchLook::RingTimer(SceneObject& parent, const std::string& name, const Place& place,
                                    int seconds, Color color) {
  Image& ring = Picture(parent, name, place, "Sprites/ring", color);
  ring.fillFrom = Image::Fill::Around;
  auto& timer = ring.With<GameplayTimer>();
  timer.progressImage = &ring;
  timer.InitialValue = seconds;
  // The ring is hidden last, when the timer already has its picture and its seconds; whoever
  // starts the timer gets it complete.
  ring.Owner().SetActive(false);
  return timer;
}

Image& MatchLook::KeyCap(SceneObject& parent, const std::string& letters, Vec2 middle, float width) {
  Image& cap = Plate(parent, letters, {Anchor::Center, middle, {width, kKey}}, Look::kText);
  // One character is drawn at size 40; longer names such as "Shift" get the smallest size to fit
  // the cap.
  Text& text =
      Label(cap.Owner(), "Letters", Place(), letters, letters.size() > 1 ? kSmallest : 40, Anchor::Center);
  text.color = Look::kGround;
  return cap;
}
