#include "engine/ui/costly.h"

#include "engine/scene/frame.h"
#include "engine/time/time.h"

namespace {

constexpr double kDeafSeconds = 0.5;
constexpr double kForgiven = 1e-4;      // seconds lost by adding up frames
constexpr float kLongestFrame = 0.25f;  // whoever sees a frozen screen presses late

double uncoveredAt = -kDeafSeconds;

// Those in which the player has seen something new, also while the game is paused.
double SeenSeconds() {
  static double seconds = 0;
  static const bool counts =
      (Frame::At(Phase::Messages, [] { seconds += std::min(Time::RealFrameTime(), kLongestFrame); }), true);
  (void)counts;
  return seconds;
}

}

bool Costly::CanFeel() const {
  return SeenSeconds() + kForgiven >= std::max(wokeAt_, uncoveredAt) + kDeafSeconds;
}

void Costly::WhenUncovered() {
  uncoveredAt = SeenSeconds();
}

void Costly::WhenEnabled() {
  wokeAt_ = SeenSeconds();
}
