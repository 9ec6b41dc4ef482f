/*
 * Both methods return at once and leave the round's fields unchanged.
 */
#include "game/match/round_time.h"

void kv_RoundTime::SaveStatistics() {}
void kv_RoundTime::OnLeaderboardListLoaded(const std::string&, const PlayFabGameService::Entries&, bool,
                                           bool) {}
