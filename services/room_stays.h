// How long each account has been in rooms, since only who was there can have played. It has a lock of its
// own, so that the rooms never wait for a request.
#pragma once

#include <filesystem>
#include <mutex>

class RoomStays {
 public:
  // As many seconds are kept of one account. In a file they outlast the program: a match whose report a new
  // server gets was played with the old one.
  explicit RoomStays(double mostSeconds, std::filesystem::path file = {});

  void Entered(const std::string& account, double now);
  void Left(const std::string& account, double now);
  double Seconds(const std::string& account, double now);             // that are not taken yet
  bool Take(const std::string& account, double seconds, double now);  // false: he wasn't there for so long

  void Write(double now);  // what has changed, every ten seconds at most

 private:
  struct Stay {
    double seconds = 0;  // not taken yet
    double countedTo = 0;
    bool isInRoom = false;
  };
  void Count(Stay& stay, double now) const;

  const double mostSeconds_;
  const std::filesystem::path file_;  // none: in memory alone
  std::mutex turn_;                   // for all below
  std::unordered_map<std::string, Stay> stays_;
  bool isChanged_ = false;
  double nextWrite_ = 0;
};
