#include "game/tournament/tournament_time.h"

#include "engine/base/clock.h"
#include "game/framework/services/utility_helper.h"

bool TournamentTime::HasCome(double milliseconds) {
  return kv_UtilityHelper::GetUnixTimestampMS(Clock::Shared().Utc()) >= milliseconds;
}
