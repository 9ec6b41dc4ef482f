// Collects everything that is logged during its lifetime, including by other threads. The fixture still
// receives the lines.
#pragma once

#include "engine/base/log.h"

class LogLines {
 public:
  explicit LogLines(Log::Kind mildest = Log::Kind::Plain) : before_(Log::SetHook({})) {
    Log::SetHook([this, mildest](Log::Kind kind, const std::string& text, const Log::StackTrace& trace) {
      if (kind >= mildest) lines_.push_back(text);
      if (before_) before_(kind, text, trace);
    });
  }
  ~LogLines() { Log::SetHook(before_); }
  LogLines(const LogLines&) = delete;

  std::vector<std::string> With(std::string_view part) const {
    Log::DeliverFromOtherThreads();
    std::vector<std::string> found;
    std::copy_if(lines_.begin(), lines_.end(), std::back_inserter(found),
                 [&](const std::string& line) { return line.find(part) != line.npos; });
    return found;
  }

 private:
  Log::Hook before_;
  std::vector<std::string> lines_;
};
