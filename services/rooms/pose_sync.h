// Synchronises the position or rotation of an object. Moves smoothly between received values, and jumps if
// they are too far apart.
#pragma once

#include "engine/time/time.h"
#include "services/rooms/stream.h"

template <class T>  // Vec3 or Quat
class PoseSync {
 public:
  static constexpr double kShortestGap = 0.05, kLongestGap = 0.25;  // seconds between messages, clamped
  static constexpr double kGapsBehind = 2;  // duration of a movement, in gaps: bridges a lost message
  static constexpr float kJumpFrom = 4;     // metres

  bool enabled = false;  // disabled parts are left out of the stream

  void Write(StreamWriter& out, const T& value) const {
    if (enabled) out.Write(value);
  }
  bool Read(StreamReader& in) {
    if (!enabled) return true;
    T value{};
    if (!in.Read(value)) return false;
    const double now = Time::RealNow();
    from_ = receivedAt_ && !IsJump(value) ? Shown() : value;
    const double gap = receivedAt_ ? now - *receivedAt_ : kLongestGap;
    // A single long gap is a lost message, and no reason to move more slowly.
    blend_ = std::clamp(std::min(gap, lastGap_), kShortestGap, kLongestGap) * kGapsBehind;
    lastGap_ = gap;
    received_ = value, receivedAt_ = now;
    return true;
  }

  const T& Received() const { return received_; }              // the newest value
  T Shown() const {                                            // the value to show now
    if (!receivedAt_ || from_ == received_) return received_;  // at rest, skip the interpolation
    const float share = static_cast<float>((Time::RealNow() - *receivedAt_) / blend_);
    if constexpr (std::same_as<T, Quat>) {
      return Slerp(from_, received_, share);
    } else {
      return Lerp(from_, received_, share);
    }
  }
  // Seconds since the newest value; 0 before the first one.
  double Silence() const { return receivedAt_ ? Time::RealNow() - *receivedAt_ : 0; }

 private:
  bool IsJump(const T& value) const {
    if constexpr (std::same_as<T, Vec3>) {
      return Distance(Shown(), value) > kJumpFrom;
    } else {
      return false;
    }
  }
  T received_{}, from_{};
  std::optional<double> receivedAt_;
  double blend_ = kShortestGap, lastGap_ = kLongestGap;
};
