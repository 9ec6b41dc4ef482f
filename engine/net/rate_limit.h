// Limits the number of requests, or their total cost, for each key within a time span. 0: no limit. Can be
// called from any thread.
#pragma once

#include <mutex>

class RateLimit {
 public:
  RateLimit(int most, double seconds) : most_(most), seconds_(seconds) {}
  bool Take(const std::string& key, double now);  // counts one request; returns false if it is one too many

  // For requests whose cost is only known afterwards.
  bool HasLeft(const std::string& key, double now);
  void Charge(const std::string& key, double now, int cost);  // a negative cost gives some back

 private:
  struct Window {
    double start = 0;
    int count = 0;
  };
  Window& WindowOf(const std::string& key, double now);  // needs the lock

  std::mutex mutex_;
  int most_;
  double seconds_;
  double lastCleaning_ = 0;
  std::unordered_map<std::string, Window> windows_;
};
