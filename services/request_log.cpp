/*
 * Turns refused and failed requests into one log line each, with the current operation and
 * account. The line is built in a lambda, so suppressed warnings cost no formatting.
 */
#include "services/request_log.h"

#include "engine/base/text.h"

void RequestLog::Refused(int code) {
  refusals_.Warning(clock_.RealSeconds(), [&] { return Line(code); });
}

void RequestLog::Failed(int code, const std::exception& problem) {
  failures_.Warning(clock_.RealSeconds(), [&] { return Line(code) + ": " + problem.what(); });
}

std::string RequestLog::Line(int code) const {
  return Format("{0}: operation {1}, account {2}, code {3}, {4}", service_, operation,
                account.empty() ? "unknown" : account, code, clock_.Utc().ToIso());
}
