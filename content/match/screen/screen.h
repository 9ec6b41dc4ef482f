// The screen of a match: the canvas "UI". Each page on it has its own function and file.
#pragma once

#include "engine/scene/scene_object.h"

SceneObject& BuildMatchScreen();

void AddFullscreenFX(SceneObject& screen);   // flashes that cover the whole view
void BuildDamageMark(SceneObject& root);     // a marker that points to the attacker
void AddTouchControls(SceneObject& screen);  // adds the object "Controls"
void AddKillZone(SceneObject& screen);       // the warning in death zones
void AddWaiting(SceneObject& screen);        // the waiting screen, and the fade to black
