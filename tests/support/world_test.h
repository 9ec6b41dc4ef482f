// Provides a new world for each test: a stopped clock, seeded random numbers, settings stored in memory, and
// no network. Each test runs in its own process, because the game's static variables outlive a world.
#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/clock.h"
#include "engine/base/log.h"

class WorldTest : public testing::Test {
 public:
  // Runs frames of 0.02 s, each with one physics step. The clock advances with them.
  static void Play(float seconds);
  static void PlayFrame();

 protected:
  WorldTest();
  ~WorldTest() override;

  // A logged error (also an exception or a failed assertion) fails the test, unless it contains this text.
  // The test also fails if no such error is logged.
  void ExpectError(std::string part);

  // Local time is three hours ahead of UTC, to reveal code that confuses them.
  SetClock clock{DateTime(2024, 5, 17, 9, 30, 0, DateTime::Kind::Utc), TimeSpan::FromHours(3)};

 private:
  struct ExpectedError {
    std::string part;
    bool seen = false;
  };
  void ReceiveLine(Log::Kind kind, const std::string& text);
  std::vector<ExpectedError> expected_;
};
