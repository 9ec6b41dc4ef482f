// What a player sees over the match: the canvas "UI", and each page on it a function in a file of its own.
#pragma once

#include "engine/scene/scene_object.h"

SceneObject& BuildMatchScreen();

void AddFullscreenFX(SceneObject& screen);   // flashes over the whole view
void BuildDamageMark(SceneObject& root);     // points to who has hit the player
void AddTouchControls(SceneObject& screen);  // "Controls"
void AddKillZone(SceneObject& screen);       // the warning of the death zones
void AddWaiting(SceneObject& screen);        // the waiting screen and the black fade
