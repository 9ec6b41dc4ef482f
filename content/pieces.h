// The parts that screens are put together from, in the house's look. All of them can be changed afterwards.
//
// Only what is pressed catches pointers, and what a finger presses is at least kFinger wide and high.
// Children are found again by name, so what is made in a loop needs names of its own.
#pragma once

#include "engine/sound/audio_source.h"
#include "engine/ui/look.h"
#include "engine/ui/widgets.h"

class RarityView;

namespace Pieces {

// Units of a screen of 1920 x 1080.
inline constexpr float kSmallest = 30;    // texts: 1.9 mm on a phone
inline constexpr float kButtonText = 36;  // longer ones shrink
inline constexpr float kFinger = 110;

SceneObject& NewScreen(const std::string& name);  // a root with a canvas of at least 1920 x 1080 units

Image& Panel(SceneObject& parent, const std::string& name, const Place& place, Color color = Look::kPanel);
Image& Ground(SceneObject& parent, const std::string& name, const Place& place,
              Color color);  // catches nothing
// One of "Textures/GUI/": "Sprites/heart", "Images_Items/image_grenade".
Image& Picture(SceneObject& parent, const std::string& name, const Place& place, const std::string& path,
               Color tint = Color::White);
// A groove with a bar that fills it from the left; the bar is returned.
Image& Bar(SceneObject& parent, const std::string& name, const Place& place, Color color = Look::kText);
// A stripe in the colour of a thing's rarity, common to epic.
RarityView& Rarity(SceneObject& parent, const std::string& name, const Place& place);

Text& Label(SceneObject& parent, const std::string& name, const Place& place, std::string text,
            float size = Look::kBody, Anchor alignment = Anchor::Left);
// With a shadow. Smaller sizes become kSmallest.
Text& Caption(SceneObject& parent, const std::string& name, const Place& place, std::string text,
              float size = kSmallest, Anchor alignment = Anchor::Center);
// For what other players have chosen: marks in it are shown as they were written.
Text& PlayerName(SceneObject& parent, const std::string& name, const Place& place, float size = kSmallest,
                 Anchor alignment = Anchor::Left);
// In the player's language.
Text& Localized(SceneObject& parent, const std::string& name, const Place& place, const std::string& key,
                float size = kSmallest, Anchor alignment = Anchor::Center);
// The same behind a sign or a picture, or before a value: they belong together in Arabic, too.
Text& Beside(SceneObject& parent, const std::string& name, const Place& place, const std::string& key,
             float size = kSmallest);

// With the sound of a press, see GiveSound.
Button& TextButton(SceneObject& parent, const std::string& name, const Place& place, std::string text,
                   Color color = Look::kButton);
// With a text of the player's language. With a control's name, it presses that one, too.
Button& PlainButton(SceneObject& parent, const std::string& name, const Place& place, const std::string& key,
                    Color color = Look::kButton, const std::string& control = {});
// The sound of the folder "Sounds/Interface" that a tap plays; none named: a click, or the way back for what
// is called "…Back" or "…Close".
void GiveSound(Widget& widget, std::string name = {});
// For what nobody taps. With playsAtStart it sounds whenever the object is shown.
AudioSource& Sounding(SceneObject& object, const std::string& name);

}
