/*
 * Counts what each key uses in a time window, which begins with the key's first use and restarts
 * at the first use after it has expired.
 */
#include "engine/net/rate_limit.h"

bool RateLimit::Take(const std::string& key, double now) {
  if (most_ == 0) return true;
  const std::lock_guard lock(mutex_);
  Window& window = WindowOf(key, now);
  if (window.count >= most_) return false;
  ++window.count;
  return true;
}

bool RateLimit::HasLeft(const std::string& key, double now) {
  if (most_ == 0) return true;
  const std::lock_guard lock(mutex_);
  return WindowOf(key, now).count < most_;
}

void RateLimit::Charge(const std::string& key, double now, int cost) {
  if (most_ == 0) return;
  const std::lock_guard lock(mutex_);
  Window& window = WindowOf(key, now);
  // May exceed the limit, which blocks the key until its window ends or enough is given back.
  window.count = std::max(window.count + cost, 0);
}

RateLimit::Window& RateLimit::WindowOf(const std::string& key, double now) {
  if (now - lastCleaning_ >= seconds_) {  // forget keys that haven't been used for that long
    std::erase_if(windows_, [&](const auto& entry) { return now - entry.second.start >= seconds_; });
    lastCleaning_ = now;
  }
  Window& window = windows_.try_emplace(key, Window{now, 0}).first->second;
  // Cleaning can come too late: with 10 seconds, cleaning at 110 keeps a window begun at 105,
  // which has expired by 116.
  if (now - window.start >= seconds_) window = {now, 0};
  return window;
}
