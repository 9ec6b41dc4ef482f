/*
 * Asks web services for the country and the time in routines that wait without blocking the
 * caller. Each Initialize method sets a flag before it starts its routine, and the routine clears
 * it on success and on failure, so a later call can ask again. Results are stored before the
 * callback runs.
 */
#include "game/framework/platform/www_utils.h"

#include "game/framework/platform/apps_configuration.h"

namespace {

// Empty if the request failed or the answer isn't the expected record.
template <class Record>
std::optional<Record> ReadAnswer(const HttpAnswer& answer) {
  // The body must begin with a brace, so an HTML error page is rejected before parsing.
  const bool isRecord = answer.error.empty() && answer.body.starts_with('{');
  return isRecord ? ReadJson<Record>(answer.body, "WWWUtils") : std::nullopt;
}

}

void WWWUtils::InitializeCountryCode(std::function<void()> callback) {
  if (isGetCountryCodeWork) return;
  isGetCountryCodeWork = true;
  StartRoutine(GetCountryCode(std::move(callback)));
}

Routine WWWUtils::GetCountryCode(std::function<void()> callback) {
  HttpRequest request{.address = AppsConfiguration::coutryCodeUrl};
  HttpCall call = Http::Send(request);
  co_await call;
  const auto data = ReadAnswer<CountryCodeData>(call.Answer());
  // Cleared before the callback, so the callback itself can start a new request.
  isGetCountryCodeWork = false;
  if (data && !data->country.empty()) {
    CountryCode = ToLower(data->country);
    if (callback) callback();
  } else {
    Log::Warning("WWWUtils::GetCountryCode Error " + call.Answer().error);
  }
}

void WWWUtils::InitializeDataTime(std::function<void(DateTime)> callback) {
  if (isGetDataTimeWork) return;
  isGetDataTimeWork = true;
  StartRoutine(GetDataTime(std::move(callback)));
}

// Remembers the server that answered and tries it first next time. If none answers, the next call starts
// again with the first server.
Routine WWWUtils::GetDataTime(std::function<void(DateTime)> callback) {
  // If servers 1 and 2 fail and 3 answers, the index stays at 2 and the next call begins with
  // server 3.
  for (; curDateTimeID < dateTimeIDs.size(); ++curDateTimeID) {
    HttpRequest request{.address = AppsConfiguration::timeServers + ToText(dateTimeIDs[curDateTimeID]) +
                                   AppsConfiguration::timeServersEnd};
    HttpCall call = Http::Send(request);
    co_await call;
    if (const auto data = ReadAnswer<TimeDataData>(call.Answer()); data && data->time > 0) {
      TimeData = UnixTimeStampToDateTime(data->time);
      isGetDataTimeWork = false;
      if (callback) callback(*TimeData);
      co_return;
    }
    Log::Warning("WWWUtils::GetDataTime Error " + call.Answer().error);
  }
  curDateTimeID = 0;
  isGetDataTimeWork = false;
}

std::int64_t WWWUtils::ConvertToTimestamp(const DateTime& value) {
  // The fraction is dropped: 1.9 seconds after the start of 1970 gives 1.
  return (value - DateTime(1970, 1, 1)).Ticks() / TimeSpan::kTicksPerSecond;
}
