// Answers the rooms' questions about accounts: the name that each player has there, and who was invited by
// the host of a squad. Has its own lock, so that rooms never wait for backend requests.
#pragma once

#include <mutex>

class AccessList {
 public:
  void SetName(const std::string& account, const std::string& displayName);
  std::string NameOf(const std::string& account);  // the account's id if the player hasn't chosen a name

  void SetGuests(const std::string& host, std::vector<std::string> guests);
  bool IsGuest(const std::string& host, const std::string& account);

 private:
  std::mutex mutex_;
  std::unordered_map<std::string, std::string> names_;
  std::unordered_map<std::string, std::vector<std::string>> guests_;  // by host
};
