// So many requests in so many seconds for each key: a player, an address. 0: any number.
#pragma once

class RateLimit {
 public:
  RateLimit(int requests, double seconds) : requests_(requests), seconds_(seconds) {}
  bool Allows(const std::string& key, double now);  // counts the request

 private:
  struct Window {
    double start = 0;
    int count = 0;
  };
  int requests_;
  double seconds_;
  double lastCleaning_ = 0;
  std::unordered_map<std::string, Window> windows_;
};
