// What the log tells of requests that a service didn't fulfil: who asked for what, when, and the code.
// Nothing that a request held is in it, so the service gives each operation's name in its own words.
#pragma once

#include "engine/base/clock.h"
#include "services/quiet_log.h"

class RequestLog {
 public:
  RequestLog(std::string_view service, const Clock& clock) : service_(service), clock_(clock) {}

  void Begin() { operation = "unknown", account.clear(); }
  void Refused(int code);
  void Failed(int code, const std::exception& problem);

  // Of the running request, as soon as they are known.
  std::string_view operation;  // a text that stays
  std::string account;

 private:
  std::string Line(int code) const;

  std::string_view service_;
  const Clock& clock_;
  QuietLog refusals_, failures_;  // nobody hides a failure by asking for nonsense
};
