// A smooth curve through keys.
#pragma once

struct CurveKey {
  float time = 0, value = 0;
  float inTangent = 0, outTangent = 0;
};

class Curve {
 public:
  Curve() = default;
  explicit Curve(std::vector<CurveKey> keys);  // sorted by time
  static Curve Line(float startTime, float startValue, float endTime, float endValue);

  float At(float time) const;  // the first or last value outside the keys; 0 without keys
  const std::vector<CurveKey>& Keys() const { return keys_; }

 private:
  std::vector<CurveKey> keys_;
};
