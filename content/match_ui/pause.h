// The pause over a match: the way into it and out of it, the settings, and what to wear in the next life.
#pragma once

#include "engine/scene/scene_object.h"

class PauseController;
class SettingsController;

namespace PauseLoadouts {
class EquipmentLoadoutController;
}

PauseController& AddPause(SceneObject& screen);  // with its settings, both hidden
void AddMatchPopups(SceneObject& screen);        // above the other pages: whether to leave, and what is sold

// Its parts.
SettingsController& AddMatchSettings(SceneObject& screen);
PauseLoadouts::EquipmentLoadoutController& AddLoadouts(SceneObject& page);
