// Several pages show the same character. This moves it to the place where the current page shows it. Belongs
// on the menu's root object, beside the canvas.
#pragma once

#include "engine/scene/scene_object.h"

class PreviewCharacterPositionSwitcher : public Component {
 public:
  struct PreviewPostion {
    Ref<SceneObject> transform{};    // the place; its name identifies it
    float planeDistance = 100;       // the canvas's distance from the camera while this place is used
    Ref<SceneObject> bgTransform{};  // what stands behind the character; may be null
  };
  Ref<SceneObject> character;
  std::vector<PreviewPostion> positions;

  // Moves the character to this place and shows the place. Returns null, and changes nothing, if there is no
  // place of this name.
  PreviewPostion* Switch(const std::string& name);

 private:
  PreviewPostion* PositionOf(const std::string& name);
  Ref<SceneObject> last;  // the character's previous parent
  std::string lastName;   // the name in the latest call of Switch, even if there is no such place
};
