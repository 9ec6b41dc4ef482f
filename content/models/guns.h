// Registers the weapons as the menus show them: "Prefabs/Weapons/Preview/KS_Rifle_001".
#pragma once

#include "engine/scene/scene_object.h"

void RegisterGuns();

// Builds a gun that points forward, with its origin in the hand. Its body has the children "breechblock",
// "magazine" and "muzzle" next to it. A pair of guns consists of two such pieces, whose names end with "_R"
// and "_L".
void BuildGun(SceneObject& root, const std::string& gun);

// Returns the share of a gun's surface that skins cover, from 0 to 1. Throws if the gun can't be built.
float PaintedShare(const std::string& gun);
