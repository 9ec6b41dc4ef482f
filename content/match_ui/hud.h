// What the player sees of himself and of the others while he fights.
#pragma once

#include "engine/scene/scene_object.h"

class GamePlayHUDController;
class TouchButton;

GamePlayHUDController& BuildHud(SceneObject& screen);

// The two consumables' buttons: touch controls that also tell how many are left. With mouse and keyboard they
// stand in the strip at the lower edge; on a touch screen the grenade has its place above "fire".
TouchButton& AddMedKitButton(SceneObject& parent);
TouchButton& AddGrenadeButton(SceneObject& parent);
