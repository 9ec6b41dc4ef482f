/*
 * Keeps a balance of seconds spent in rooms for each account: entering starts the count, and
 * leaving or taking first adds the time since then.
 */
#include "services/backend/room_stays.h"

namespace {

constexpr double kMostSeconds = 300;  // some matches may be reported late, and then together

}

void RoomStays::Entered(const std::string& account, double now) {
  const std::lock_guard turn(turn_);
  stays_[account].since = now;
}

void RoomStays::Left(const std::string& account, double now) {
  const std::lock_guard turn(turn_);
  Stay& stay = stays_[account];
  Count(stay, now);
  stay.since.reset();
}

bool RoomStays::Take(const std::string& account, double seconds, double now) {
  const std::lock_guard turn(turn_);
  const auto found = stays_.find(account);
  if (found == stays_.end()) return false;
  Stay& stay = found->second;
  // Counts first, so that a player who is still in a room can use the time up to now.
  Count(stay, now);
  if (stay.seconds < seconds) return false;
  stay.seconds -= seconds;
  return true;
}

void RoomStays::Count(Stay& stay, double now) {
  if (!stay.since) return;
  // For example, 280 stored and 45 new seconds give 300, not 325.
  stay.seconds = std::min(stay.seconds + now - *stay.since, kMostSeconds);
  stay.since = now;
}
