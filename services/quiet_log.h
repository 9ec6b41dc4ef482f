// Logs warnings about invalid input, at most one per second, so that clients can't fill the log.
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
