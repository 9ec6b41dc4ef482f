// What the player sees of himself and of the others while he fights.
#pragma once

#include "engine/scene/scene_object.h"

class GamePlayHUDController;
class TouchButton;

// Call it after AddTouchControls: it switches them off when the player dies.
GamePlayHUDController& BuildHud(SceneObject& screen);

// The two consumables' buttons in the strip at the lower edge: touch controls that also tell how many are
// left.
TouchButton& AddMedKitButton(SceneObject& parent);
TouchButton& AddGrenadeButton(SceneObject& parent);
// On a touch screen the grenade has a control of its own above "fire", which only lacks the count.
void AddGrenadeCount(SceneObject& button);
