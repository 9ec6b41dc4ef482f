#include "engine/base/json.h"

std::string JsonText(const Json& value) {
  return value.dump(-1, ' ', false, Json::error_handler_t::replace);
}

Json WithoutNulls(Json value) {
  if (value.is_object()) {
    auto& members = value.get_ref<Json::object_t&>();
    Json::object_t kept;
    kept.reserve(members.size());
    for (auto& [name, member] : members) {
      if (!member.is_null()) kept.emplace_back(name, WithoutNulls(std::move(member)));
    }
    members = std::move(kept);
  } else if (value.is_array()) {
    for (Json& item : value) item = WithoutNulls(std::move(item));
  }
  return value;
}

std::optional<Json> ParseJson(std::string_view text, std::string_view origin) {
  try {
    return Json::parse(text);
  } catch (const Json::exception& problem) {
    Log::Warning(std::string(origin) + ": " + problem.what());
    return {};
  }
}

namespace json_binding {

void ThrowWrongKind(std::string_view expected, const Json& found) {
  // Texts may be secret: only numbers are shown.
  const std::string what = found.is_number() ? found.dump() : found.type_name();
  throw Json::type_error::create(302, "expected " + std::string(expected) + ", found " + what, &found);
}

double ShortestDouble(float value) {
  if (value == std::trunc(value) || !std::isfinite(value)) return static_cast<double>(value);
  std::array<char, 32> text{};
  const auto written = std::to_chars(text.data(), text.data() + text.size(), value);
  double result = 0;
  std::from_chars(text.data(), written.ptr, result);
  return result;
}

}
