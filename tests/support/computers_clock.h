#pragma once

#include "engine/base/clock.h"

// The computer's clock from now on. Services that are already running keep the test's clock, like those on a
// server.
class ComputersClock : public SetClock {
 public:
  explicit ComputersClock(SetClock& services) : SetClock(services), services_(services) {
    Clock::SetShared(this);
  }
  ~ComputersClock() override { Clock::SetShared(&services_); }
  void SetForward(double hours) { SetUtc(Utc() + TimeSpan::FromHours(hours)); }

 private:
  SetClock& services_;
};
