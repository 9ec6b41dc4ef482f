#include "services/room_stays.h"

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

double RoomStays::Seconds(const std::string& account, double now) {
  const std::lock_guard turn(turn_);
  const auto found = stays_.find(account);
  if (found == stays_.end()) return 0;
  Count(found->second, now);
  return found->second.seconds;
}

bool RoomStays::Take(const std::string& account, double seconds, double now) {
  const std::lock_guard turn(turn_);
  const auto found = stays_.find(account);
  if (found == stays_.end()) return false;
  Stay& stay = found->second;
  Count(stay, now);
  if (stay.seconds < seconds) return false;
  stay.seconds -= seconds;
  return true;
}

void RoomStays::Count(Stay& stay, double now) const {
  if (!stay.since) return;
  stay.seconds = std::min(stay.seconds + now - *stay.since, mostSeconds_);
  stay.since = now;
}
