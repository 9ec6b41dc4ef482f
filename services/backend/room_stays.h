// How long each player has been in rooms. A match counts only for who was there. It has a lock of its own, so
// that the rooms never wait for a request of the backend.
#pragma once

#include <mutex>

class RoomStays {
 public:
  void Entered(const std::string& account, double now);
  void Left(const std::string& account, double now);
  bool Take(const std::string& account, double seconds, double now);  // false: he wasn't there for so long

 private:
  struct Stay {
    double seconds = 0;           // not taken yet
    std::optional<double> since;  // counted up to here; none: he isn't in a room
  };
  static void Count(Stay& stay, double now);

  std::mutex turn_;
  std::unordered_map<std::string, Stay> stays_;
};
