// How long a benchmark runs: as long as it needs for reliable results, or only once, to show that it still
// works.
#pragma once

#include <cstdlib>

inline int Times(int usual) {
  static const bool isShortest = std::getenv("SHORTEST_BENCH") != nullptr;  // set for ctest in CMakeLists.txt
  return isShortest ? 1 : usual;
}
