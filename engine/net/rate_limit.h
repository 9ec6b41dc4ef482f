// So many requests, or so much of what they cost, in so many seconds for each key. 0: any number.
#pragma once

class RateLimit {
 public:
  RateLimit(int most, double seconds) : most_(most), seconds_(seconds) {}
  bool Take(const std::string& key, double now);  // counts one request; false: it is one too many

  // For what is known to cost something only once it is done.
  bool HasLeft(const std::string& key, double now);
  void Charge(const std::string& key, double now, int cost);  // below 0: gives back what was taken, not more

 private:
  struct Window {
    double start = 0;
    int count = 0;
  };
  Window& WindowOf(const std::string& key, double now);

  int most_;
  double seconds_;
  double lastCleaning_ = 0;
  std::unordered_map<std::string, Window> windows_;
};
