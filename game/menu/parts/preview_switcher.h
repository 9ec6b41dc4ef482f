// Moves the one figure that the pages share between the places where they show it. It sits on the menu's
// root, beside the canvas.
#pragma once

#include "engine/scene/scene_object.h"

class PreviewCharacterPositionSwitcher : public Component {
 public:
  struct PreviewPostion {
    Ref<SceneObject> transform{};    // the place, found by its name
    float planeDistance = 100;       // of the canvas from the camera meanwhile
    Ref<SceneObject> bgTransform{};  // what stands behind the figure; may be none
  };
  Ref<SceneObject> character;
  std::vector<PreviewPostion> positions;

  // Puts the figure there and shows the place. None: there is no place of this name, and nothing changes.
  PreviewPostion* Switch(const std::string& name);

 private:
  PreviewPostion* PositionOf(const std::string& name);
  Ref<SceneObject> last;  // where the figure was before
  std::string lastName;   // of the latest call, also of one that found nothing
};
