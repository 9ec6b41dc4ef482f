#include "game/tournament/tournament_time.h"

#include "engine/base/clock.h"
#include "game/framework/services/utility_helper.h"

bool TournamentTime::HasCome(const DateTime& local) {
  return Clock::Shared().Local() >= local;
}

bool TournamentTime::HasCome(double milliseconds) {
  return HasCome(kv_UtilityHelper::GetDateTimeMS(milliseconds));
}
