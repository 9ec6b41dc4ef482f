// What tests read from the analytics service: the events that have arrived, and the connection that they
// used.
#pragma once

#include "engine/base/json.h"
#include "engine/base/text.h"
#include "engine/net/http.h"
#include "engine/storage/files.h"
#include "services/addresses.h"
#include "tests/support/world_test.h"

class AnalyticsLog {
 public:
  AnalyticsLog() {
    for (const std::string& page : Addresses::Probes())
      Http::Mount(page, [this](const HttpRequest&) { return HttpAnswer{.status = isOnline ? 200 : 503}; });
  }
  bool isOnline = true;

  // Returns the events since the last call, each followed by the separator.
  std::string New(const char* separator = " ") {
    const auto lines = Split(Files::Read(Files::PlayerFolder() / "analytics.log").value_or(""), "\n");
    std::string events;
    for (; seen_ + 1 < lines.size(); ++seen_)  // the last line is still empty
      events += Json::parse(lines[seen_])["event"].get<std::string>() + separator;
    return events;
  }

 private:
  std::size_t seen_ = 0;
};
