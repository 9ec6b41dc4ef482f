/*
 * Reads the system's date and steady clock, and hands out the shared clock, which SetShared can
 * replace.
 */
#include "engine/base/clock.h"

#include <ctime>

namespace {

Clock& SystemClock() {
  // Created on first use, which is also when its real seconds start.
  static Clock clock;
  return clock;
}
Clock* shared = nullptr;

}

Clock::Clock() : start_(std::chrono::steady_clock::now()) {}

DateTime Clock::Utc() const {
  const auto sinceEpoch = std::chrono::system_clock::now().time_since_epoch();
  // Ticks of 100 nanoseconds, ten million to a second.
  const auto ticks =
      std::chrono::duration_cast<std::chrono::duration<std::int64_t, std::ratio<1, 10'000'000>>>(sinceEpoch);
  return DateTime::FromUnixMilliseconds(0) + TimeSpan(ticks.count());
}

DateTime Clock::Local() const {
  return DateTime((Utc() + ZoneOffset()).Ticks(), DateTime::Kind::Local);
}

TimeSpan Clock::ZoneOffset() const {
  const std::time_t now = std::time(nullptr);
  std::tm local{};
  localtime_r(&now, &local);
  return TimeSpan(local.tm_gmtoff * TimeSpan::kTicksPerSecond);
}

double Clock::RealSeconds() const {
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - start_).count();
}

Clock& Clock::Shared() {
  return shared ? *shared : SystemClock();
}
// Only the pointer is kept, so the clock has to live until another one replaces it.
void Clock::SetShared(Clock* clock) {
  shared = clock;
}
