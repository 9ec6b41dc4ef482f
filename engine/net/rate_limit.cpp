#include "engine/net/rate_limit.h"

bool RateLimit::Allows(const std::string& key, double now, int count) {
  if (most_ == 0) return true;
  if (now - lastCleaning_ >= seconds_) {  // who has been silent for that long is forgotten
    std::erase_if(windows_, [&](const auto& entry) { return now - entry.second.start >= seconds_; });
    lastCleaning_ = now;
  }
  Window& window = windows_.try_emplace(key, Window{now, 0}).first->second;
  if (now - window.start >= seconds_) window = {now, 0};
  return (window.count += count) <= most_;
}
