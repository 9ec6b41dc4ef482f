// The heads-up display: what players see about themselves and others during a match.
#pragma once

#include "engine/scene/scene_object.h"

class GamePlayHUDController;
class TouchButton;

// Call it after AddTouchControls, whose controls it disables when the player dies.
GamePlayHUDController& BuildHud(SceneObject& screen);

// The buttons for medikits and grenades at the bottom of the screen. They also show how many are left.
TouchButton& AddMedKitButton(SceneObject& parent);
TouchButton& AddGrenadeButton(SceneObject& parent);
// Adds the number of grenades left to the round grenade button of touch screens.
void AddGrenadeCount(SceneObject& button);
