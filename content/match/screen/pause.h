// The pause menu of a match: opening and closing it, the settings, and the equipment for the player's next
// life.
#pragma once

#include "engine/scene/scene_object.h"

class PauseController;
class SettingsController;

namespace PauseLoadouts {
class EquipmentLoadoutController;
}

PauseController& AddPause(SceneObject& screen);  // with its settings; both are hidden at first
// Popups over the other pages: for leaving the match, and for buying items.
void AddMatchPopups(SceneObject& screen);

// Parts of the pause menu:
SettingsController& AddMatchSettings(SceneObject& screen);
PauseLoadouts::EquipmentLoadoutController& AddLoadouts(SceneObject& page);
