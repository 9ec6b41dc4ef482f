// Prevents distortion in a fight. While several guns fire nearby, everything except music and weather gets
// quieter.
#pragma once

#include <array>

struct WavFile;

// The highest samples in each part of a clip.
class SoundPeaks {
 public:
  SoundPeaks() = default;
  explicit SoundPeaks(const WavFile& wav);
  float After(double seconds) const;  // the highest sample from this second until the next frame, 0 to 1

 private:
  std::vector<float> parts_;
};

class SoundLimiter {
 public:
  // The overall volume. It compensates for sounds in the middle, of which each side gets only 0.71.
  static constexpr float kLoudness = 1.41f;

  // Adds a sound with its highest sample until the next frame. `side` goes from -1 (left) to 1 (right).
  void Add(float highest, float side, bool isSteady);
  // Returns the volume factor for sounds that aren't steady, from 0 to 1. After that, the next frame begins.
  float Share(float frameTime);

 private:
  std::array<float, 2> steady_{}, others_{};  // left and right
  float share_ = 1;
};
