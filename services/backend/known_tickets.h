// The hashes of all valid session tickets, and their accounts. Has its own lock, because tickets are checked
// before a request is even read.
#pragma once

#include <mutex>
#include <unordered_map>

class KnownTickets {
 public:
  void Add(const std::string& hash, const std::string& account) {
    const std::lock_guard lock(mutex_);
    accounts_[hash] = account;
  }
  void Remove(const std::string& hash) {
    const std::lock_guard lock(mutex_);
    accounts_.erase(hash);
  }
  std::string AccountOf(const std::string& hash) {  // empty if the ticket is unknown
    const std::lock_guard lock(mutex_);
    const auto found = accounts_.find(hash);
    return found == accounts_.end() ? std::string() : found->second;
  }

 private:
  std::mutex mutex_;
  std::unordered_map<std::string, std::string> accounts_;  // by hash
};
