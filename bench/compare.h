#pragma once

#include <cstdio>
#include <ctime>
#include <limits>
#include <string>

// The processor time of a call, which other programs hardly change.
inline double SecondsOf(const auto& work) {
  const std::clock_t start = std::clock();
  work();
  return static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC;
}

// Prints a result and the range that is wanted; `most` may be infinite. A line that starts with "!" is
// outside of it.
inline void Compare(const std::string& what, double result, double least, double most) {
  const bool fits = result >= least && result <= most;  // false if it isn't a number
  std::printf("%c %-66s %9.2f   wanted: ", fits ? ' ' : '!', what.c_str(), result);
  if (most == std::numeric_limits<double>::infinity()) {
    std::printf("at least %g\n", least);
  } else if (least == most) {
    std::printf("%g\n", most);
  } else if (least == 0) {
    std::printf("at most %g\n", most);
  } else {
    std::printf("%g to %g\n", least, most);
  }
}
