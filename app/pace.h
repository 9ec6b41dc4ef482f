// Spaces the frames of the game's main loop evenly.
#pragma once

#include <algorithm>

class Pace {
 public:
  explicit Pace(double now) : due_(now) {}

  // Returns how many seconds to sleep before the next frame. Frames are due at fixed times, so that late
  // wake-ups and single slow frames don't add up to fewer frames per second. A delay of more than a frame
  // isn't caught up.
  double Rest(double now, double framesPerSecond) {
    const double frame = 1 / framesPerSecond;
    due_ += frame;
    if (now > due_ + frame) due_ = now;
    return std::max(due_ - now, 0.0);
  }

 private:
  double due_;  // when the current frame should have started; after Rest(), the next one
};
