// What players see after their death: a card about the killer, or the player they are watching.
#pragma once

#include "engine/scene/scene_object.h"

class Image;
class SpectatorController;

Image& AddGreyVeil(SceneObject& screen);  // removes the colours from everything behind it
SpectatorController& AddDeath(SceneObject& screen, Image& greyVeil);

// Shows the killer's card and, after a few seconds, the view after a death in the monster mode: ./run --show
// Death
void BuildDeathScene();
