// Functions that add common parts to a screen, in the game's style. The results can be changed afterwards.
//
// Only parts that can be pressed catch pointers. What a finger has to press is at least kFinger wide and
// high. Other code finds children by name, so give them different names when you create them in a loop.
#pragma once

#include "engine/sound/audio_source.h"
#include "engine/ui/look.h"
#include "engine/ui/widgets.h"

class RarityView;

namespace Pieces {

// In units of a screen of 1920 x 1080:
inline constexpr float kSmallest = 30;    // smallest text size: 1.9 mm on a phone
inline constexpr float kButtonText = 36;  // longer texts are shrunk to fit
inline constexpr float kFinger = 110;

// Creates a root object with a canvas of at least 1920 x 1080 units.
SceneObject& NewScreen(const std::string& name);

Image& Panel(SceneObject& parent, const std::string& name, const Place& place, Color color = Look::kPanel);
Image& Ground(SceneObject& parent, const std::string& name, const Place& place,
              Color color);  // doesn't catch pointers
// Adds a picture from "Textures/GUI/", such as "Sprites/heart" or "Images_Items/image_grenade".
Image& Picture(SceneObject& parent, const std::string& name, const Place& place, const std::string& path,
               Color tint = Color::White);
// Adds a bar that fills from the left, and its groove. Returns the bar.
Image& Bar(SceneObject& parent, const std::string& name, const Place& place, Color color = Look::kText);
// Adds a stripe in the colour of an item's rarity, from common to epic.
RarityView& Rarity(SceneObject& parent, const std::string& name, const Place& place);

Text& Label(SceneObject& parent, const std::string& name, const Place& place, std::string text,
            float size = Look::kBody, Anchor alignment = Anchor::Left);
// Adds text with a shadow. Sizes below kSmallest are raised to it.
Text& Caption(SceneObject& parent, const std::string& name, const Place& place, std::string text,
              float size = kSmallest, Anchor alignment = Anchor::Center);
// For names and other text from players: formatting marks in it are shown as plain text.
Text& PlayerName(SceneObject& parent, const std::string& name, const Place& place, float size = kSmallest,
                 Anchor alignment = Anchor::Left);
// Adds text in the player's language.
Text& Localized(SceneObject& parent, const std::string& name, const Place& place, const std::string& key,
                float size = kSmallest, Anchor alignment = Anchor::Center);
// The same for text next to an icon or a value. It is aligned so that both stay together in right-to-left
// languages, too.
Text& Beside(SceneObject& parent, const std::string& name, const Place& place, const std::string& key,
             float size = kSmallest);

// Plays a sound when pressed: see GiveSound.
Button& TextButton(SceneObject& parent, const std::string& name, const Place& place, std::string text,
                   Color color = Look::kButton);
// Adds a button with text in the player's language. If `control` is given, the button also presses the
// control of this name, as keys and touch controls do.
Button& PlainButton(SceneObject& parent, const std::string& name, const Place& place, const std::string& key,
                    Color color = Look::kButton, const std::string& control = {});
// Plays a sound of the folder "Sounds/Interface" when the widget is tapped. Without a name, that is a click,
// or the sound for going back if the widget's name ends in "Back" or "Close".
void GiveSound(Widget& widget, std::string name = {});
// Adds a sound that isn't tied to taps. Set playsAtStart to play it whenever the object is shown.
AudioSource& Sounding(SceneObject& object, const std::string& name);

}
