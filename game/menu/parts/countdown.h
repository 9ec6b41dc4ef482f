// Times that run out: free things, boosts, the black market. The server's clock tells, also after a pause.
#pragma once

#include "engine/base/date_time.h"
#include "engine/time/routine.h"

class Text;

TimeSpan TimeLeft(const DateTime& end);  // 0 when it has passed

// Writes what is left, "26:04:09", now and once a second. At 0 it ends, and `over` runs.
//
//   StartRoutine(CountDown(view.timer, end, IfAlive(this, [this] { Refill(); })));
Routine CountDown(Ref<Text> text, DateTime end, std::function<void()> over = {});
