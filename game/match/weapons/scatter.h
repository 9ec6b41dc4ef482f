// How far shots deviate from the direction in which they are aimed.
#pragma once

#include "engine/base/math.h"

class SceneObject;
struct kv_BulletInitSettings;

// Returns a direction: straight ahead, with random deviations of up to ten times the spread.
Vec3 Scattered(float spread);

// Returns the velocity of a bullet or projectile that starts at its current pose.
Vec3 StartVelocity(const SceneObject& flying, const kv_BulletInitSettings& shot);
