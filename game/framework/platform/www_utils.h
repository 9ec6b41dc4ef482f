// Finds out the player's country and the current time from web services.
#pragma once

#include "engine/base/json.h"
#include "engine/net/http.h"
#include "game/framework/core/singletons.h"

class WWWUtils : public MonoSingleton<WWWUtils> {
 public:
  struct CountryCodeData {
    std::string ip, country, country_name;
    FIELDS(CountryCodeData, ip, country, country_name)
  };
  struct TimeDataData {
    double time = 0;  // Unix seconds
    FIELDS(TimeDataData, time)
  };
  std::string CountryCode;           // lower case; empty until it has been found
  std::optional<DateTime> TimeData;  // UTC

  // Only one request of each kind runs at a time; other calls are ignored. The callback only runs on success.
  void InitializeCountryCode(std::function<void()> callback);
  void InitializeDataTime(std::function<void(DateTime)> callback);

  static std::int64_t ConvertToTimestamp(const DateTime& value);
  static DateTime UnixTimeStampToDateTime(double unixTimeStamp) {
    return DateTime::FromUnixSeconds(unixTimeStamp);
  }

 private:
  Routine GetCountryCode(std::function<void()> callback);
  Routine GetDataTime(std::function<void(DateTime)> callback);

  std::array<int, 6> dateTimeIDs{1, 2, 3, 4, 5, 6};  // numbers of the time servers, tried in this order
  std::size_t curDateTimeID = 0;
  bool isGetCountryCodeWork = false, isGetDataTimeWork = false;
};
