// Logs requests that a service refused or couldn't fulfil: operation, account, code and time. Nothing sent by
// the client is logged, so the service sets `operation` to a name from its own list.
#pragma once

#include "engine/base/clock.h"
#include "services/quiet_log.h"

class RequestLog {
 public:
  RequestLog(std::string_view service, const Clock& clock) : service_(service), clock_(clock) {}

  void Begin() { operation = "unknown", account.clear(); }
  void Refused(int code);
  void Failed(int code, const std::exception& problem);

  // Set these for the current request as soon as they are known.
  std::string_view operation;  // must refer to a permanent text
  std::string account;

 private:
  std::string Line(int code) const;

  std::string_view service_;
  const Clock& clock_;
  QuietLog refusals_, failures_;  // separate, so that refusals can't hide failures
};
