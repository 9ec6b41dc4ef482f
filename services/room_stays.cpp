/*
 * Keeps a balance of seconds for each account: being in a room adds to it, Take uses it up. Time
 * isn't added continuously; Left, Seconds and Take first call Count, which adds what has passed
 * since the last call. The constructor restores what Write saved.
 */
#include "services/room_stays.h"

#include "engine/base/json.h"
#include "engine/storage/files.h"

namespace {

constexpr double kBetweenWrites = 10;
constexpr double kWrittenSeconds = 3600;  // after the player has left

struct WrittenStay {
  std::string account;
  double seconds = 0;
  FIELDS(WrittenStay, account, seconds)
};

}

RoomStays::RoomStays(double mostSeconds, std::filesystem::path file)
    : mostSeconds_(mostSeconds), file_(std::move(file)) {
  const auto text = file_.empty() ? std::nullopt : Files::Read(file_);
  const auto written = text ? ReadJson<std::vector<WrittenStay>>(*text, file_.string()) : std::nullopt;
  if (!written) return;
  // Restored stays aren't in a room and have countedTo 0, so unless the account returns, Write
  // keeps them only while `now` is below 3600.
  for (const WrittenStay& stay : *written)
    stays_[stay.account].seconds = std::min(stay.seconds, mostSeconds_);
}

void RoomStays::Entered(const std::string& account, double now) {
  const std::lock_guard lock(mutex_);
  Stay& stay = stays_[account];
  // Counting starts now, so the absence isn't added; seconds left from earlier stays are kept.
  stay.countedTo = now, stay.isInRoom = isChanged_ = true;
}

void RoomStays::Left(const std::string& account, double now) {
  const std::lock_guard lock(mutex_);
  Stay& stay = stays_[account];
  Count(stay, now);
  stay.isInRoom = false, isChanged_ = true;
}

double RoomStays::Seconds(const std::string& account, double now) {
  const std::lock_guard lock(mutex_);
  const auto found = stays_.find(account);
  if (found == stays_.end()) return 0;
  Count(found->second, now);
  return found->second.seconds;
}

bool RoomStays::Take(const std::string& account, double seconds, double now) {
  const std::lock_guard lock(mutex_);
  const auto found = stays_.find(account);
  if (found == stays_.end()) return false;
  Stay& stay = found->second;
  Count(stay, now);
  // All or nothing: a balance that is too small stays unchanged.
  if (stay.seconds < seconds) return false;
  stay.seconds -= seconds, isChanged_ = true;
  return true;
}

// The caller must hold the lock. Moving countedTo forward keeps time from being counted twice.
// With a maximum of 600, a balance of 590 and 30 more seconds give 600, not 620.
void RoomStays::Count(Stay& stay, double now) const {
  if (!stay.isInRoom || now < stay.countedTo) return;
  stay.seconds = std::min(stay.seconds + now - stay.countedTo, mostSeconds_);
  stay.countedTo = now;
}

// The program may end at any time, so players who are in a room now are saved with the maximum.
void RoomStays::Write(double now) {
  std::unique_lock lock(mutex_);
  if (file_.empty() || !isChanged_ || now < nextWrite_) return;
  // Cleared before the lock is released, so that a change made during the file access sets it
  // again and gets saved next time. A failed write also sets it again and is retried after
  // kBetweenWrites.
  isChanged_ = false, nextWrite_ = now + kBetweenWrites;
  std::vector<WrittenStay> written;
  for (const auto& [account, stay] : stays_) {
    if (stay.isInRoom || (stay.seconds > 0 && now - stay.countedTo < kWrittenSeconds))
      written.push_back({account, stay.isInRoom ? mostSeconds_ : stay.seconds});
  }
  lock.unlock();
  const bool isDone = Files::Write(file_, JsonText(written));
  lock.lock();
  isChanged_ |= !isDone;
}
