// The source of the date and of real time. No other code reads the system's clock, so tests can replace it.
#pragma once

#include "engine/base/date_time.h"

class Clock {
 public:
  Clock();  // reads the system's clock
  virtual ~Clock() = default;

  virtual DateTime Utc() const;
  DateTime Local() const;
  virtual TimeSpan ZoneOffset() const;  // local time minus UTC, at this moment
  virtual double RealSeconds() const;   // since this clock was created; never decreases

  static Clock& Shared();               // the one that the game uses
  static void SetShared(Clock* clock);  // null: back to the system's

 private:
  std::chrono::steady_clock::time_point start_;
};

// A clock that only changes when it is told to.
class SetClock : public Clock {
 public:
  explicit SetClock(DateTime utc, TimeSpan zoneOffset = {}) : utc_(utc), zoneOffset_(zoneOffset) {}
  void Advance(double seconds) { utc_ = utc_ + TimeSpan::FromSeconds(seconds), realSeconds_ += seconds; }
  // Doesn't change the real seconds, as if the player had set the device's clock.
  void SetUtc(DateTime utc) { utc_ = utc; }
  void SetZoneOffset(TimeSpan offset) { zoneOffset_ = offset; }  // for example, when summer time begins

  DateTime Utc() const override { return utc_; }
  TimeSpan ZoneOffset() const override { return zoneOffset_; }
  double RealSeconds() const override { return realSeconds_; }

 private:
  DateTime utc_;
  TimeSpan zoneOffset_;
  double realSeconds_ = 0;
};
