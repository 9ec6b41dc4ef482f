// Angles and sectors on the ground, in degrees. Height is ignored.
#pragma once

#include "engine/base/math.h"

namespace MathUtil {

float GetAngle(Vec2 from, Vec2 to);  // clockwise, from 0 to less than 360
float GetAngle(float x, float y);    // angle of the point (x, y), counter-clockwise from the x axis
Vec2 Rotate(Vec2 vector, float angle);

// Headings are measured from z towards x. The sector includes its last edge, but not its first.
bool IsInsideSector(Vec3 basePosition, Vec3 targetPosition, float baseAngle, float sectorAngle, float radius);

}
