#include "engine/window/sound/sound_limiter.h"

#include "engine/sound/audio_clip.h"

namespace {

constexpr float kMostTogether = 0.7f;  // share of the highest possible sample: 3 decibels below it
// Minimum for shots while loud music is playing, because both rarely peak together.
constexpr float kLeastRoom = 0.45f;
constexpr float kRecovery = 4;   // share of the full volume, per second
constexpr double kAhead = 0.06;  // seconds of a clip that a frame checks in advance
constexpr int kPartsPerSecond = 50;

}

// The highest byte of each sample is precise enough.
SoundPeaks::SoundPeaks(const WavFile& wav) {
  const auto size = static_cast<std::size_t>(wav.bitsPerSample / 8);
  const auto part = static_cast<std::size_t>(std::max(wav.bytesPerSecond / kPartsPerSecond, 1));
  parts_.resize(wav.samples.size() / part + 1);
  for (std::size_t at = size - 1; at < wav.samples.size(); at += size) {
    const char byte = wav.samples[at];
    const int high = size == 1 ? static_cast<std::uint8_t>(byte) - 128 : static_cast<std::int8_t>(byte);
    parts_[at / part] = std::max(parts_[at / part], static_cast<float>(std::abs(high)) / 128);
  }
}

float SoundPeaks::After(double seconds) const {
  float highest = 0;
  for (double ahead = 0; ahead <= kAhead; ahead += 1.0 / kPartsPerSecond) {
    const auto part = static_cast<std::size_t>((seconds + ahead) * kPartsPerSecond);
    if (part < parts_.size()) highest = std::max(highest, parts_[part]);
  }
  return highest;
}

void SoundLimiter::Add(float highest, float side, bool isSteady) {
  auto& sums = isSteady ? steady_ : others_;
  sums[0] += highest * std::clamp(1 - side, 0.0f, kLoudness);
  sums[1] += highest * std::clamp(1 + side, 0.0f, kLoudness);
}

float SoundLimiter::Share(float frameTime) {
  share_ = std::min(share_ + kRecovery * frameTime, 1.0f);
  for (const int side : {0, 1}) {
    const float room = std::max(kMostTogether - steady_[side], kLeastRoom);
    if (others_[side] * share_ > room) share_ = room / others_[side];
  }
  steady_ = others_ = {};
  return share_;
}
