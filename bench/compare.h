#pragma once

#include <cstdio>

// Prints a result and its limits. "!" marks results outside of them.
inline void Compare(const char* what, double result, double least, double most) {
  const char mark = result < least || result > most ? '!' : ' ';
  std::printf("%c %-60s %8.2f   wanted: %g to %g\n", mark, what, result, least, most);
}
