// The hashes of all valid session tickets. Has its own lock, because tickets are checked before a request is
// even read.
#pragma once

#include <mutex>
#include <unordered_set>

class KnownTickets {
 public:
  void Add(const std::string& hash) {
    const std::lock_guard lock(mutex_);
    hashes_.insert(hash);
  }
  void Remove(const std::string& hash) {
    const std::lock_guard lock(mutex_);
    hashes_.erase(hash);
  }
  bool Has(const std::string& hash) {
    const std::lock_guard lock(mutex_);
    return hashes_.contains(hash);
  }

 private:
  std::mutex mutex_;
  std::unordered_set<std::string> hashes_;
};
