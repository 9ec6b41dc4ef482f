// The statistics in the console's overlay.
#pragma once

// The average frame rate of each half second. The first value is too low, because `frames` starts at 100.
class FPSCounter {
 public:
  float current = 0;
  bool Update();  // call this in each frame; true if there is a new average

 private:
  static constexpr float updateInterval = 0.5f;
  float accum = 0;
  int frames = 100;
  float timeleft = updateInterval;
};

class MemoryCounter {
 public:
  bool Update(float updateInterval);  // the interval is in real seconds; true if there is a new sample
  std::string ToString() const;
  std::int64_t totalReserved = 0, allocated = 0, monoMemory = 0;  // bytes

 private:
  double preTime = -10;
};

class PingCounter {
 public:
  int ping = 0;  // milliseconds
  bool Update(float updateInterval);
  std::string ToString() const;

 private:
  double preTime = -10;
};
