// How far a shot strays from where it was aimed.
#pragma once

#include "engine/base/math.h"

class SceneObject;
struct kv_BulletInitSettings;

Vec3 Scattered(float spread);  // straight ahead, and up to ten times the spread aside

// Of what has just left the barrel, which is where it lies.
Vec3 StartVelocity(const SceneObject& flying, const kv_BulletInitSettings& shot);
