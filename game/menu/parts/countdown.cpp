/*
 * Works out the time left from the clock on each pass, so late passes do not add up.
 */
#include "game/menu/parts/countdown.h"

#include "engine/ui/text.h"
#include "game/account/own.h"
#include "game/match/rules/utility_helper.h"

TimeSpan TimeLeft(const DateTime& end) {
  // CountDown ends on exactly zero, so a negative time would keep it running.
  return std::max(end - Own::Store().UtcNow(), TimeSpan());
}

Routine CountDown(Ref<Text> text, DateTime end, std::function<void()> over) {
  for (TimeSpan left = TimeLeft(end);; left = TimeLeft(end)) {
    if (text) text->text = kv_UtilityHelper::GetTimeFormat(left);
    if (left == TimeSpan()) break;
    co_await RealSeconds(1);
  }
  if (over) over();
}
