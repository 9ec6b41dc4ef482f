/*
 * Draws 64 random bits at a time from a single state word and shapes them into ranges, points and
 * identifiers. Each draw advances the state, so results depend on the order of calls.
 */
#include "engine/base/random.h"

#include <random>

Random::Random() {
  std::random_device device;
  state_ = std::uint64_t{device()} << 32 | device();
}

// SplitMix64: small and fast, and works well with any seed.
std::uint64_t Random::Next() {
  std::uint64_t mixed = state_ += 0x9E3779B97F4A7C15;
  mixed = (mixed ^ mixed >> 30) * 0xBF58476D1CE4E5B9;
  mixed = (mixed ^ mixed >> 27) * 0x94D049BB133111EB;
  return mixed ^ mixed >> 31;
}

int Random::Below(int lowest, int end) {
  return end <= lowest ? lowest : Between(lowest, end - 1);
}

int Random::Between(int lowest, int highest) {
  if (highest <= lowest) return lowest;
  // Counts in 64 bits, since the full range of int has 2^32 values.
  const auto count = static_cast<std::uint64_t>(std::int64_t{highest} - lowest + 1);
  // Scales 32 random bits to the count without a division: for 1 to 6, bits 0x80000000 times 6,
  // shifted down by 32, give 3, so the result is 4.
  return static_cast<int>(lowest + static_cast<std::int64_t>((Next() >> 32) * count >> 32));
}

float Random::Between(float lowest, float highest) {
  constexpr float kSteps = (1 << 24) - 1;  // a float has 24 significant bits
  // Dividing by the largest 24-bit value lets the share reach exactly 1.
  return Lerp(lowest, highest, static_cast<float>(Next() >> 40) / kSteps);
}

Vec3 Random::InUnitSphere() {
  // Rejects points of the cube outside the sphere, which keeps the rest evenly spread.
  while (true) {
    const Vec3 point{Between(-1.0f, 1.0f), Between(-1.0f, 1.0f), Between(-1.0f, 1.0f)};
    if (glm::dot(point, point) <= 1) return point;
  }
}

Vec3 Random::OnUnitSphere() {
  while (true) {
    const Vec3 point = InUnitSphere();
    if (Length(point) > 0.01f) return Normalize(point);  // points near the centre are too imprecise
  }
}

std::string Random::Guid() {
  std::string text = "xxxxxxxx-xxxx-4xxx-yxxx-xxxxxxxxxxxx";
  for (char& c : text) {
    if (c == 'x') c = "0123456789abcdef"[Next() >> 60];
    if (c == 'y') c = "89ab"[Next() >> 62];
  }
  return text;
}

Random& Random::Shared() {
  static Random shared;
  return shared;
}
void Random::Seed(std::uint64_t seed) {
  Shared() = Random(seed);
}
