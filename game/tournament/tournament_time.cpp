#include "game/tournament/tournament_time.h"

#include "game/backend/account/own.h"
#include "game/framework/services/utility_helper.h"

bool TournamentTime::HasCome(double milliseconds) {
  return kv_UtilityHelper::GetUnixTimestampMS(Own::Store().UtcNow()) >= milliseconds;
}
