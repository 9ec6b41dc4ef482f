#pragma once

#include "engine/ui/place.h"

class CharacterSwipeForRotation;
struct Menu;

// Where a page shows the player's figure close up, cut off at the edges of `middle`. Its name is what the
// page asks the PreviewCharacterPositionSwitcher for.
CharacterSwipeForRotation& AddCloseUp(const Menu& menu, SceneObject& middle, const std::string& name,
                                      const Place& place);
