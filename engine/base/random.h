// Random numbers. The same seed always gives the same sequence.
#pragma once

#include "engine/base/math.h"

class Random {
 public:
  Random();  // seeded by the system
  explicit Random(std::uint64_t seed) : state_(seed) {}

  int Below(int lowest, int end);              // less than `end`; `lowest` if the range is empty
  int Between(int lowest, int highest);        // includes `highest`
  float Between(float lowest, float highest);  // includes both ends
  float Share() { return Between(0.0f, 1.0f); }
  template <class List>
  const auto& Pick(const List& list) {  // a random element of a list that isn't empty
    return list[static_cast<std::size_t>(Below(0, static_cast<int>(std::size(list))))];
  }
  Vec3 InUnitSphere();
  Vec3 OnUnitSphere();
  std::string Guid();  // 36 characters, lower case
  std::uint64_t Next();

  static Random& Shared();  // the one that the game uses
  static void Seed(std::uint64_t seed);

 private:
  std::uint64_t state_;
};
