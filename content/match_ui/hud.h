// What the player sees of himself and of the others while he fights.
#pragma once

#include "engine/base/math.h"
#include "engine/scene/scene_object.h"

class GamePlayHUDController;
class TouchButton;

// After the touch controls, which it switches off with the player's death.
GamePlayHUDController& BuildHud(SceneObject& screen);

// The two consumables' buttons in the strip at the lower edge: touch controls that also tell how many are
// left.
TouchButton& AddMedKitButton(SceneObject& parent);
TouchButton& AddGrenadeButton(SceneObject& parent);
// The same on the grenade's own touch control, which takes that button's place on a touch screen.
void AddGrenadeLooks(SceneObject& button, Color plate = Color::Clear);
