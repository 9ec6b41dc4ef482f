#include "services/analytics/analytics.h"

#include <filesystem>
#include <fstream>

#include "engine/base/clock.h"
#include "engine/storage/files.h"

namespace {

constexpr std::uintmax_t kLargestLog = 256 << 10;  // bytes; then a new log begins, and one old log is kept

AnalyticsResult answer = AnalyticsResult::Success;

bool Append(const Json& line) {
  const Files::Path log = Files::PlayerFolder() / "analytics.log";
  std::error_code missing;
  const auto size = std::filesystem::file_size(log, missing);
  if (missing) Files::MakeFolder(Files::PlayerFolder());
  if (!missing && size > kLargestLog) Files::Rename(log, Files::PlayerFolder() / "analytics.old.log");
  std::ofstream file(log, std::ios::binary | std::ios::app);
  file << JsonText(line) << '\n';
  return file.flush().good();
}

}

// An event that can't be written counts as sent: otherwise, a permanent error would block all later events.
AnalyticsResult Analytics::SendEvent(const std::string& name, const Json& parameters) {
  if (answer != AnalyticsResult::Success) return answer;
  Json line{{"time", Clock::Shared().Utc()}, {"event", name}};
  if (!parameters.is_null()) line["parameters"] = parameters;
  if (!Append(line)) Log::Warning("An analytics event couldn't be written");
  return AnalyticsResult::Success;
}

void Analytics::SetBirthYear(int year) {
  SendEvent("birthYear", {{"year", year}});
}

void Analytics::AnswerWith(AnalyticsResult result) {
  answer = result;
}
