#pragma once

#include <cstdio>
#include <ctime>
#include <string>

// The processor time of a call, which other programs hardly change.
inline double SecondsOf(const auto& work) {
  const std::clock_t start = std::clock();
  work();
  return static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC;
}

// Prints a result and its limits. "!" marks results outside of them, including those that aren't numbers.
inline void Compare(const std::string& what, double result, double least, double most) {
  const char mark = result >= least && result <= most ? ' ' : '!';
  std::printf("%c %-66s %8.2f   wanted: %g to %g\n", mark, what.c_str(), result, least, most);
}
