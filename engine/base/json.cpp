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

namespace {

// Whoever copies or writes nested values calls itself for each level: a stranger's text must not go deeper
// than the stack.
bool NestsTooDeep(std::string_view text) {
  constexpr int kDeepest = 500;
  int depth = 0;
  bool quoted = false;
  for (std::size_t i = 0; i < text.size(); ++i) {
    const char c = text[i];
    if (c == '"') quoted = !quoted;
    if (quoted) {
      i += c == '\\';
    } else if (c == '[' || c == '{') {
      if (++depth > kDeepest) return true;
    } else if (c == ']' || c == '}') {
      --depth;
    }
  }
  return false;
}

}

std::optional<Json> ParseJson(std::string_view text, std::string_view origin) {
  if (NestsTooDeep(text)) {
    Log::Warning(std::string(origin) + ": nested too deep");
    return {};
  }
  try {
    return Json::parse(text);
  } catch (const Json::exception& problem) {
    const std::string_view what = problem.what();  // it ends with a piece of the text, which may be secret
    Log::Warning(std::string(origin) + ": " + std::string(what.substr(0, what.find("; last read"))));
    return {};
  }
}

namespace json_binding {

void ThrowWrongKind(std::string_view expected, const Json& found) {
  // Texts may be secret: only numbers are shown.
  const std::string what = found.is_number() ? found.dump() : found.type_name();
  throw WrongKind("expected " + std::string(expected) + ", found " + what);
}

void ThrowWithin(std::string_view member, const WrongKind& problem) {
  throw WrongKind(std::string(member) + ": " + problem.what());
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
