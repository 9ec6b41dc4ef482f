// Keeps a fight from clipping: when several fire close by, all but music and weather grow softer for that
// moment.
#pragma once

#include <array>

struct WavFile;

// How high a clip's samples go.
class SoundPeaks {
 public:
  SoundPeaks() = default;
  explicit SoundPeaks(const WavFile& wav);
  float After(double seconds) const;  // the highest, from 0 to 1, between then and the next frame

 private:
  std::vector<float> parts_;
};

class SoundLimiter {
 public:
  // Of the whole: what sounds in the middle gives 0.71 to each side.
  static constexpr float kLoudness = 1.41f;

  // What a sound gives until the next frame. Its side is from -1, on the left, to 1.
  void Add(float highest, float side, bool isSteady);
  // How loud those that aren't steady may be, from 0 to 1. Then the next frame begins.
  float Share(float frameTime);

 private:
  std::array<float, 2> steady_{}, others_{};  // left and right
  float share_ = 1;
};
