#include "engine/ui/deliberate.h"

#include "engine/time/time.h"

namespace {

constexpr float kReaction = 0.25f;  // seconds that a player needs to react
constexpr float kForgiven = 1e-4f;  // seconds of rounding errors from adding up frames
constexpr float kLongestFrame = 0.1f;

int uncoverings = 1;

}

bool Deliberate::CanFeel(bool isElsewhere) const {
  if (seenSince_ != uncoverings) return false;
  return restSeconds_ + kForgiven >= (isElsewhere ? kReaction : kDoubleClick) || seenSeconds_ >= kImpatience;
}

void Deliberate::StartAgain() {
  if (restSeconds_ < kDoubleClick) restSeconds_ = 0;
}

void Deliberate::WhenUncovered() {
  ++uncoverings;
}

float Deliberate::FrameSeen() {
  return std::min(Time::RealFrameTime(), kLongestFrame);
}

void Deliberate::WhenEnabled() {
  seenSince_ = 0;
}

// Uses real time, because such buttons can also be pressed while the game is paused.
void Deliberate::EachFrame() {
  if (std::exchange(seenSince_, uncoverings) != uncoverings) {
    seenSeconds_ = restSeconds_ = 0;
  } else {
    seenSeconds_ += FrameSeen();
    restSeconds_ += FrameSeen();
  }
}
