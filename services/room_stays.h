// How long each account has been in rooms, since only who was there can have played. It has a lock of its
// own, so that the rooms never wait for a request.
#pragma once

#include <mutex>

class RoomStays {
 public:
  explicit RoomStays(double mostSeconds) : mostSeconds_(mostSeconds) {}  // that are kept of one account

  void Entered(const std::string& account, double now);
  void Left(const std::string& account, double now);
  double Seconds(const std::string& account, double now);             // that are not taken yet
  bool Take(const std::string& account, double seconds, double now);  // false: he wasn't there for so long

 private:
  struct Stay {
    double seconds = 0;           // not taken yet
    std::optional<double> since;  // counted up to here; none: he isn't in a room
  };
  void Count(Stay& stay, double now) const;

  const double mostSeconds_;
  std::mutex turn_;
  std::unordered_map<std::string, Stay> stays_;
};
