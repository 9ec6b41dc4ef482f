// Countdowns, for free items, boosts and the black market. They use the server's clock, so they stay correct
// when the game has been paused.
#pragma once

#include "engine/base/date_time.h"
#include "engine/time/routine.h"

class Text;

TimeSpan TimeLeft(const DateTime& end);  // 0 if it has passed

// Writes the remaining time, such as "26:04:09", now and once a second. At 0 it calls `over` and ends.
Routine CountDown(Ref<Text> text, DateTime end, std::function<void()> over = {});
