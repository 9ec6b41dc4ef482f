// Effects on the finished picture of the world. If several are enabled, only the last one is used.
#pragma once

#include "engine/picture/listed.h"

class PostEffects : public Listed<PostEffects> {
 public:
  float bloom = 0;       // how far bright places glow beyond their edges; 0 costs no time
  float contrast = 1;    // 1 doesn't change the picture
  float saturation = 1;  // 0 is grey
  float vignette = 0;    // how much darker the corners are, 0 to 1
  float split = 0;       // makes bright areas warmer and dark ones colder, 0 to 1
};
