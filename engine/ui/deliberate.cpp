#include "engine/ui/deliberate.h"

#include "engine/time/time.h"

namespace {

constexpr float kDoubleClick = 0.5f;  // seconds
constexpr float kReaction = 0.25f;    // seconds that a player needs to react
constexpr float kImpatience = 1.5f;   // seconds after which even an impatient player has noticed the change
constexpr float kForgiven = 1e-4f;    // seconds of rounding errors from adding up frames
// Seconds that a frame counts at most. If the screen was frozen for longer, the player saw the button late.
constexpr float kLongestFrame = 0.1f;

int uncoverings = 1;

}

bool Deliberate::CanFeel(bool isElsewhere) const {
  if (seenSince_ != uncoverings) return false;
  return restSeconds_ + kForgiven >= (isElsewhere ? kReaction : kDoubleClick) || seenSeconds_ >= kImpatience;
}

bool Deliberate::Feel(bool isElsewhere) {
  const bool counts = CanFeel(isElsewhere);
  if (!counts && startsAgain) restSeconds_ = 0;
  return counts;
}

void Deliberate::WhenUncovered() {
  ++uncoverings;
}

void Deliberate::WhenEnabled() {
  seenSince_ = 0;
}

// Uses real time, because such buttons can also be pressed while the game is paused.
void Deliberate::EachFrame() {
  if (std::exchange(seenSince_, uncoverings) != uncoverings) {
    seenSeconds_ = restSeconds_ = 0;
  } else {
    const float frame = std::min(Time::RealFrameTime(), kLongestFrame);
    seenSeconds_ += frame;
    restSeconds_ += frame;
  }
}
