// What is done to the finished picture of the world. Of several that are on, the last one counts.
#pragma once

#include "engine/picture/listed.h"

class PostEffects : public Listed<PostEffects> {
 public:
  float bloom = 0;       // how far bright places shine over their edges; 0 costs nothing
  float contrast = 1;    // 1 leaves the picture as it is
  float saturation = 1;  // 0 is grey
  float vignette = 0;    // how much darker the corners are, 0 to 1
  float split = 0;       // warmer lights and colder shades, 0 to 1
};
