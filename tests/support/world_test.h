// A fresh world for each test: a clock that stands at a fixed moment, seeded dice, stores in memory, no
// network. Each test runs in a process of its own, since the game's statics outlive a world.
#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/clock.h"
#include "engine/base/log.h"

class WorldTest : public testing::Test {
 public:
  // Runs frames of 0.02 s, each with one physics step. The clock goes along.
  static void Play(float seconds);
  static void PlayFrame();

 protected:
  WorldTest();
  ~WorldTest() override;

  // An error line (also an exception or a failed assertion) fails the test, unless it holds this text. The
  // test fails as well when no such line comes.
  void ExpectError(std::string part);

  // Three hours from UTC, so that mixed-up clocks show.
  SetClock clock{DateTime(2024, 5, 17, 9, 30, 0, DateTime::Kind::Utc), TimeSpan::FromHours(3)};

 private:
  struct ExpectedError {
    std::string part;
    bool seen = false;
  };
  void ReceiveLine(Log::Kind kind, const std::string& text);
  std::vector<ExpectedError> expected_;
};
