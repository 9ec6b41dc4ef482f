// The weapons' templates: "Prefabs/Weapons/KS_Rifle_001", and the same below "Network/", "Preview/" and
// "AI/".
#pragma once

#include "engine/scene/scene_object.h"

void RegisterGuns();

// The children "breechblock", "magazine" and "muzzle" beside the body; a gun for both hands has them in two
// pieces, whose names end with "_R" and "_L". It points forward, the hand at its origin.
void BuildGun(SceneObject& root, const std::string& gun);
