// So many requests, or so much of their time, in so many seconds for each key. 0: any number.
#pragma once

class RateLimit {
 public:
  RateLimit(int most, double seconds) : most_(most), seconds_(seconds) {}
  bool Allows(const std::string& key, double now, int count = 1);  // and counts it

 private:
  struct Window {
    double start = 0;
    int count = 0;
  };
  int most_;
  double seconds_;
  double lastCleaning_ = 0;
  std::unordered_map<std::string, Window> windows_;
};
