#include "engine/ui/costly.h"

#include "engine/time/time.h"

namespace {

constexpr float kDoubleClick = 0.5f;   // seconds
constexpr float kReaction = 0.25f;     // seconds until a hand stops for what it sees
constexpr float kForgiven = 1e-4f;     // seconds lost by adding up frames
constexpr float kLongestFrame = 0.1f;  // whoever sees a frozen screen presses late

int uncoverings = 1;

}

bool Costly::CanFeel(bool isElsewhere) const {
  return seenSince_ == uncoverings && seenSeconds_ + kForgiven >= (isElsewhere ? kReaction : kDoubleClick);
}

void Costly::WhenUncovered() {
  ++uncoverings;
}

void Costly::WhenEnabled() {
  seenSince_ = 0;
}

// Real time, since prices can be pressed in a paused game, too.
void Costly::EachFrame() {
  if (std::exchange(seenSince_, uncoverings) != uncoverings) {
    seenSeconds_ = 0;
  } else {
    seenSeconds_ += std::min(Time::RealFrameTime(), kLongestFrame);
  }
}
