// Angles and sectors on the ground, in degrees. Height never counts.
#pragma once

#include "engine/base/math.h"

namespace MathUtil {

float GetAngle(Vec2 from, Vec2 to);  // turned clockwise, from 0 to under 360
float GetAngle(float x, float y);    // of a point, counter-clockwise from the x axis
Vec2 Rotate(Vec2 vector, float angle);

// Headings are measured from z towards x. The sector's first edge lies outside, its last one inside.
bool IsInsideSector(Vec3 basePosition, Vec3 targetPosition, float baseAngle, float sectorAngle, float radius);

}
