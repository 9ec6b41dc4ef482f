// The weapons' shapes, as menus show them: "Prefabs/Weapons/Preview/KS_Rifle_001".
#pragma once

#include "engine/scene/scene_object.h"

void RegisterGuns();

// The children "breechblock", "magazine" and "muzzle" beside the body; a gun for both hands has them in two
// pieces, whose names end with "_R" and "_L". It points forward, the hand at its origin.
void BuildGun(SceneObject& root, const std::string& gun);

// Of its surface: what skins cover. Throws what is wrong when the gun can't be built.
float PaintedShare(const std::string& gun);
