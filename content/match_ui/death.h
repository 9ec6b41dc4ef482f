// What the dead see: the killer's card, or whom they watch.
#pragma once

#include "engine/scene/scene_object.h"

class Image;
class SpectatorController;

Image& AddGreyVeil(SceneObject& screen);  // takes the colours from what lies behind it
SpectatorController& AddDeath(SceneObject& screen, Image& greyVeil);

// The card over the yard, and after some seconds what one sees against the monsters: ./run --show Death
void BuildDeathScene();
