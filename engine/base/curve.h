// A smooth curve through the given keys.
#pragma once

struct CurveKey {
  float time = 0, value = 0;
  float inTangent = 0, outTangent = 0;
};

class Curve {
 public:
  Curve() = default;
  explicit Curve(std::vector<CurveKey> keys);  // needn't be sorted
  static Curve Line(float startTime, float startValue, float endTime, float endValue);

  float At(float time) const;  // the first or last key's value outside their range; 0 without keys
  const std::vector<CurveKey>& Keys() const { return keys_; }

 private:
  std::vector<CurveKey> keys_;
};
