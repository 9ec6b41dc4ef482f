// The figures of the console's overlay.
#pragma once

// The average frame rate of each half second. The first one reads low, as if a hundred frames had passed
// before.
class FPSCounter {
 public:
  float current = 0;
  bool Update();  // once a frame; true when there is a new average

 private:
  static constexpr float updateInterval = 0.5f;
  float accum = 0;
  int frames = 100;
  float timeleft = updateInterval;
};

class MemoryCounter {
 public:
  bool Update(float updateInterval);  // in real seconds; true when it took a new sample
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
