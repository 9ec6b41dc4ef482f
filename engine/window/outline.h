// Small pictures without a model: arrows, gears, the kill signs.
#pragma once

#include "engine/base/json.h"
#include "engine/storage/picture.h"

// A square picture from a list of shapes, in a space of 100 by 100 that begins at the upper left corner:
//
//   { "polygon": [[10, 90], [50, 10], [90, 90]] }     also "circle": [x, y, radius], "ring": [x, y, radius,
//   width], { "line": [[20, 20], [80, 80]], "width": 8 }      "box": [x, y, width, height, corner]
//
// Each may have a "colour" ("#rrggbb", white by default), "cut": true to take away what is there, "mirror":
// true for a second one on the other side, and "repeat": 8 to stand as often around the middle.
Texture DrawOutline(const Json& shapes, int side);
