#pragma once

#include "engine/ui/place.h"

class CharacterSwipeForRotation;
struct Menu;

// Adds an area that shows the player's figure close up, cut off at the edges of `middle`. `name` is how the
// page refers to this position in PreviewCharacterPositionSwitcher.
CharacterSwipeForRotation& AddCloseUp(const Menu& menu, SceneObject& middle, const std::string& name,
                                      const Place& place);
