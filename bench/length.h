// How long a benchmark runs: as long as its figures need, or just once to show that it still works.
#pragma once

#include <cstdlib>

inline int Times(int usual) {
  static const bool isShortest = std::getenv("SHORTEST_BENCH") != nullptr;  // as .ci/run starts it
  return isShortest ? 1 : usual;
}
