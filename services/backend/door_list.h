// What the rooms ask about accounts: the name under which each plays, and whom the host of a squad has
// invited. It has a lock of its own, so that the rooms never wait for a request of the backend.
#pragma once

#include <mutex>

class DoorList {
 public:
  void SetName(const std::string& account, const std::string& displayName);
  std::string NameOf(const std::string& account);  // his id until he has chosen one

  void SetGuests(const std::string& host, std::vector<std::string> guests);
  bool IsGuest(const std::string& host, const std::string& account);

 private:
  std::mutex turn_;
  std::unordered_map<std::string, std::string> names_;
  std::unordered_map<std::string, std::vector<std::string>> guests_;  // by host
};
