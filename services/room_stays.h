// Measures how long each account has been in rooms, because only players who were there can have played. Has
// its own lock, so that rooms never wait for backend requests.
#pragma once

#include <filesystem>
#include <mutex>

class RoomStays {
 public:
  // Counts at most `mostSeconds` per account. With a file, the times survive a restart: a match played before
  // it may be reported afterwards.
  explicit RoomStays(double mostSeconds, std::filesystem::path file = {});

  void Entered(const std::string& account, double now);
  void Left(const std::string& account, double now);
  double Seconds(const std::string& account, double now);             // not yet used up by Take()
  bool Take(const std::string& account, double seconds, double now);  // false if the time isn't enough

  void Write(double now);  // saves changes, at most every ten seconds

 private:
  struct Stay {
    double seconds = 0;  // not yet used up
    double countedTo = 0;
    bool isInRoom = false;
  };
  void Count(Stay& stay, double now) const;

  const double mostSeconds_;
  const std::filesystem::path file_;  // empty: doesn't save
  std::mutex mutex_;                  // guards the members below
  std::unordered_map<std::string, Stay> stays_;
  bool isChanged_ = false;
  double nextWrite_ = 0;
};
