#include "engine/base/known_members.h"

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

// Copying and writing JSON is recursive, and filling an object takes quadratic time. Limits both, so that
// untrusted input can neither overflow the stack nor block the program.
bool NestsTooMuch(std::string_view text) {
  constexpr std::size_t kDeepest = 500;
  constexpr int kMostMembers = 1000;
  std::vector<int> members;  // one count for each array or object that is still open
  bool quoted = false;
  for (std::size_t i = 0; i < text.size(); ++i) {
    const char c = text[i];
    if (c == '"') quoted = !quoted;
    if (quoted) {
      i += c == '\\';
    } else if (c == '[' || c == '{') {
      members.push_back(0);
      if (members.size() > kDeepest) return true;
    } else if (members.empty()) {
      continue;
    } else if (c == ']' || c == '}') {
      members.pop_back();
    } else if (c == ':' && ++members.back() > kMostMembers) {
      return true;
    }
  }
  return false;
}

}

std::optional<Json> ParseJson(std::string_view text, std::string_view origin) {
  const auto warn = [&](std::string_view why) {
    if (!origin.empty()) Log::Warning(std::string(origin) + ": " + std::string(why));
  };
  if (NestsTooMuch(text)) {
    warn("nested too deeply, or an object with too many members");
    return {};
  }
  try {
    return Json::parse(text);
  } catch (const Json::exception& problem) {
    const std::string_view what = problem.what();  // ends with an excerpt of the text, which may be secret
    warn(what.substr(0, what.find("; last read")));
    return {};
  }
}

namespace json_binding {

void ThrowWrongKind(std::string_view expected, const Json& found) {
  // Texts may be secret, so this only shows numbers.
  const std::string what = found.is_number() ? found.dump() : found.type_name();
  throw WrongKind("expected " + std::string(expected) + ", found " + what);
}

// Adds the member's name to the message, as in "Bots[3]: Name: expected a text, found 7".
void ThrowWithin(std::string_view member, const WrongKind& problem) {
  const std::string_view rest = problem.what();
  throw WrongKind(std::string(member) + (rest.starts_with('[') ? "" : ": ") + std::string(rest));
}
void ThrowWithin(std::size_t index, const WrongKind& problem) {
  const std::string_view rest = problem.what();
  throw WrongKind("[" + std::to_string(index) + "]" + (rest.starts_with('[') ? "" : ": ") +
                  std::string(rest));
}

void ThrowUnknown(const Json& in, const std::vector<std::string_view>& known) {
  for (const auto& [name, member] : in.items()) {
    if (std::find(known.begin(), known.end(), name) == known.end())
      throw WrongKind("has the unknown member " + name);
  }
  throw WrongKind("has a member twice");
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
