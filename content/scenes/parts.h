// What several scenes have.
#pragma once

#include "engine/scene/scene_object.h"

class Camera;

Camera& AddMainCamera(Vec3 place, Vec3 target);
// Somebody who stands there and holds a gun; the place is on the ground.
SceneObject& AddFighter(const std::string& character, const std::string& gun, Vec3 place, float yaw);
