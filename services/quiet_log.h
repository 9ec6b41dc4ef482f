// Logs mistakes made by others, at most one line per second.
#pragma once

#include "engine/base/log.h"

class QuietLog {
 public:
  // `text` is a function, called only if the line is logged.
  template <class Text>
  void Warning(double now, const Text& text) {
    if (now < next_) return;
    next_ = now + 1;
    Log::Warning(text());
  }

 private:
  double next_ = std::numeric_limits<double>::lowest();
};
