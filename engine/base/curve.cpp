/*
 * Interpolates between keys that the constructor sorts once, so that At can find the pair around a
 * time by binary search.
 */
#include "engine/base/curve.h"

Curve::Curve(std::vector<CurveKey> keys) : keys_(std::move(keys)) {
  // Stable, so keys with equal times keep their given order, and from that time on the last of
  // them counts.
  std::stable_sort(keys_.begin(), keys_.end(),
                   [](const CurveKey& a, const CurveKey& b) { return a.time < b.time; });
}

Curve Curve::Line(float startTime, float startValue, float endTime, float endValue) {
  const float slope = endTime == startTime ? 0 : (endValue - startValue) / (endTime - startTime);
  return Curve({{startTime, startValue, slope, slope}, {endTime, endValue, slope, slope}});
}

float Curve::At(float time) const {
  if (keys_.empty()) return 0;
  const auto next = std::upper_bound(keys_.begin(), keys_.end(), time,
                                     [](float t, const CurveKey& key) { return t < key.time; });
  if (next == keys_.begin()) return keys_.front().value;
  if (next == keys_.end()) return keys_.back().value;

  const CurveKey& left = *(next - 1);
  const CurveKey& right = *next;
  // An infinite tangent makes a step: the value stays the same until the next key.
  if (!std::isfinite(left.outTangent) || !std::isfinite(right.inTangent)) return left.value;

  // Above 0 even with duplicate times, because upper_bound ensures left.time <= time < right.time.
  const float width = right.time - left.time;
  const float t = (time - left.time) / width, t2 = t * t, t3 = t2 * t;
  // A cubic Hermite curve: left.value at t = 0, right.value at t = 1. The width converts tangents
  // from slopes over time to slopes over t.
  return (2 * t3 - 3 * t2 + 1) * left.value + (t3 - 2 * t2 + t) * width * left.outTangent +
         (3 * t2 - 2 * t3) * right.value + (t3 - t2) * width * right.inTangent;
}
