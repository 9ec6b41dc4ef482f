// The parts that screens are put together from, in the house's look. All of them can be changed afterwards.
#pragma once

#include "engine/sound/audio_source.h"
#include "engine/ui/look.h"
#include "engine/ui/widgets.h"

namespace Pieces {

SceneObject& NewScreen(const std::string& name);  // a root with a canvas of at least 1920 x 1080 units

Image& Panel(SceneObject& parent, const std::string& name, const Place& place, Color color = Look::kPanel);
Text& Label(SceneObject& parent, const std::string& name, const Place& place, std::string text,
            float size = Look::kBody, Anchor alignment = Anchor::Left);
// With the sound of a press, see GiveSound.
Button& TextButton(SceneObject& parent, const std::string& name, const Place& place, std::string text,
                   Color color = Look::kButton);
// The sound of the folder "Sounds/Interface" that a tap plays; none named: a click, or the way back for what
// is called "…Back" or "…Close".
void GiveSound(Widget& widget, std::string name = {});
// For what nobody taps. With playsAtStart it sounds whenever the object is shown.
AudioSource& Sounding(SceneObject& object, const std::string& name);

}
