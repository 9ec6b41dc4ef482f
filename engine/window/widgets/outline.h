// Small pictures without a model, such as arrows, gears and the signs for kills.
#pragma once

#include "engine/base/json.h"
#include "engine/storage/picture.h"

// Draws a square picture from a list of shapes. Their space is 100 by 100 units large and starts at the upper
// left corner:
//
//   { "polygon": [[10, 90], [50, 10], [90, 90]] }
//   { "line": [[20, 20], [80, 80]], "width": 8 }
//   { "circle": [x, y, radius] }
//   { "ring": [x, y, radius, width] }
//   { "box": [x, y, width, height, corner radius] }
//
// Each shape can have a "colour" ("#rrggbb", white by default) and a "turn" in degrees. "cut": true removes
// what is below the shape, "mirror": true adds a mirrored copy, and "repeat": 8 draws it eight times around
// the middle.
Texture DrawOutline(const Json& shapes, int side);
