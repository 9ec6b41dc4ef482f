// Where the date and real time come from. Nothing else reads the system's clock; tests set their own.
#pragma once

#include "engine/base/date_time.h"

class Clock {
 public:
  Clock();  // the system's
  virtual ~Clock() = default;

  virtual DateTime Utc() const;
  DateTime Local() const;
  virtual TimeSpan ZoneOffset() const;  // local minus UTC, now
  virtual double RealSeconds() const;   // since this clock was made; never runs back

  static Clock& Shared();               // the game's own
  static void SetShared(Clock* clock);  // null: the system's again

 private:
  std::chrono::steady_clock::time_point start_;
};

// A clock that stands still until it is moved.
class SetClock : public Clock {
 public:
  explicit SetClock(DateTime utc, TimeSpan zoneOffset = {}) : utc_(utc), zoneOffset_(zoneOffset) {}
  void Advance(double seconds) { utc_ = utc_ + TimeSpan::FromSeconds(seconds), realSeconds_ += seconds; }
  // Leaves the real seconds alone, like a player who sets his device.
  void SetUtc(DateTime utc) { utc_ = utc; }
  void SetZoneOffset(TimeSpan offset) { zoneOffset_ = offset; }  // as when summer time begins

  DateTime Utc() const override { return utc_; }
  TimeSpan ZoneOffset() const override { return zoneOffset_; }
  double RealSeconds() const override { return realSeconds_; }

 private:
  DateTime utc_;
  TimeSpan zoneOffset_;
  double realSeconds_ = 0;
};
