// Where bots and monsters can get at a player. They only walk on the navigation mesh, but players also stand
// on walls, hang from edges and climb ladders, and crowds of monsters push them up.
#pragma once

#include "engine/base/math.h"

class SceneObject;

// Returns the point to which bots and monsters go to fight this avatar.
Vec3 GoalAt(const SceneObject& avatar);

// Whether no monster can hit the player while they stay here.
bool IsOutOfReach(const SceneObject& avatar);
