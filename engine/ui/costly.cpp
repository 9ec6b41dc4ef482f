#include "engine/ui/costly.h"

#include "engine/time/time.h"

namespace {

constexpr double kDeafSeconds = 0.5;
double uncoveredAt = -kDeafSeconds;

}

// In scaled time, which a long frame moves but little: whoever sees a frozen screen presses late.
bool Costly::CanFeel() const {
  return Time::Reached(std::max(wokeAt_, uncoveredAt) + kDeafSeconds);
}

void Costly::WhenUncovered() {
  uncoveredAt = Time::Now();
}

void Costly::WhenEnabled() {
  wokeAt_ = Time::Now();
}
