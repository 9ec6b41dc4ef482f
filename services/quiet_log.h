// What others do wrong is logged, but one line a second is enough.
#pragma once

#include "engine/base/log.h"

class QuietLog {
 public:
  // The text is made only when it is logged.
  template <class Text>
  void Warning(double now, const Text& text) {
    if (now < next_) return;
    next_ = now + 1;
    Log::Warning(text());
  }

 private:
  double next_ = std::numeric_limits<double>::lowest();
};
