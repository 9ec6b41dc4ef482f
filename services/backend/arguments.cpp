/*
 * Reads request arguments from JSON and ends the request with an exception if one doesn't fit. The
 * typed readers find their member, check its kind and then its length or range, and convert it
 * last. Because Refuse throws, they need no error results, and the error names the argument at
 * fault.
 */
#include "services/backend/arguments.h"

#include "engine/base/text.h"

namespace {

[[noreturn]] void RefuseArgument(const char* name) {
  Refuse(BackendError::kInvalidParameters, "Invalid parameters",
         {{name, {"missing, of another kind or out of range"}}});
}

}

void Refuse(int code, std::string message, OrderedMap<std::string, std::vector<std::string>> details) {
  throw Refused{
      {code == BackendError::kNotSignedIn ? 401 : 400, code, std::move(message), std::move(details)}};
}

// Arguments that aren't an object are treated as if the member were missing.
const Json& Arguments::Member(const char* name) const {
  const auto found = json_.is_object() ? json_.find(name) : json_.end();
  if (found == json_.end()) RefuseArgument(name);
  return *found;
}

std::string Arguments::Text(const char* name, std::size_t longest) const {
  const Json& member = Member(name);
  if (!member.is_string()) RefuseArgument(name);
  std::string text = member.get<std::string>();
  // The length counts bytes, not characters.
  if (text.size() > longest || !IsUtf8(text)) RefuseArgument(name);
  return text;
}

std::string Arguments::TextOr(const char* name, std::string otherwise, std::size_t longest) const {
  const auto found = json_.is_object() ? json_.find(name) : json_.end();
  // Only absence and null give the other text. A number, for example, is still refused by Text.
  return found == json_.end() || found->is_null() ? otherwise : Text(name, longest);
}

int Arguments::Int(const char* name, int lowest, int highest) const {
  const Json& member = Member(name);
  if (!member.is_number_integer()) RefuseArgument(name);
  // Unsigned numbers above the signed range are lowered to its maximum first. Cast directly, they
  // could turn negative and pass the lower limit.
  const auto number =
      member.is_number_unsigned()
          ? static_cast<std::int64_t>(std::min<std::uint64_t>(member.get<std::uint64_t>(), INT64_MAX))
          : member.get<std::int64_t>();
  if (number < lowest || number > highest) RefuseArgument(name);
  return static_cast<int>(number);
}

int Arguments::Figure(const char* name, int lowest, int highest) const {
  const Json& member = Member(name);
  if (!member.is_number()) RefuseArgument(name);
  // Clamps before the cast, because converting a double that doesn't fit an int is undefined. For
  // a range of 0 to 100, 250.5 gives 100 and 7.9 gives 7.
  return static_cast<int>(std::clamp<double>(member.get<double>(), lowest, highest));
}

bool Arguments::Flag(const char* name) const {
  const Json& member = Member(name);
  if (member.is_boolean()) return member.get<bool>();
  return Int(name, 0, 1) == 1;
}

std::vector<std::string> Arguments::Texts(const char* name, std::size_t most) const {
  const Json& member = Member(name);
  if (!member.is_array() || member.size() > most) RefuseArgument(name);
  std::vector<std::string> texts;
  for (const Json& item : member) {
    if (!item.is_string()) RefuseArgument(name);
    texts.push_back(item.get<std::string>());
  }
  return texts;
}

std::vector<int> Arguments::Ints(const char* name, int lowest, int highest, std::size_t most) const {
  const Json& member = Member(name);
  if (!member.is_array() || member.size() > most) RefuseArgument(name);
  std::vector<int> numbers;
  for (const Json& item : member) {
    // Compares the JSON number itself, so a large one is refused before the conversion could cut
    // it down.
    if (!item.is_number_integer() || item < lowest || item > highest) RefuseArgument(name);
    numbers.push_back(item.get<int>());
  }
  return numbers;
}
