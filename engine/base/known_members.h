// Detects members that a record doesn't have. They are allowed in stored data and messages. In the game's own
// files they are typing errors, which would silently leave a field at its default.
#pragma once

#include "engine/base/json.h"

namespace json_binding {

[[noreturn]] void ThrowUnknown(const Json& in, const std::vector<std::string_view>& known);

// Runs `check`. If that throws, adds the place (a member's name or a list index) to the message.
template <class Place>
void AtPlace(const Place& place, const auto& check) {
  try {
    check();
  } catch (const WrongKind& problem) {
    ThrowWithin(place, problem);
  }
}

template <class T>
void DemandKnown(const Json& in, const T& value) {
  if (in.is_null()) throw WrongKind("is empty");
  if constexpr (HasFields<T>) {
    MemberSearch members(in.get_ref<const Json::object_t&>());
    std::vector<std::string_view> known;
    std::size_t found = 0;
    EachField(value, [&](std::string_view name, const auto& field) {
      known.push_back(name);
      const Json* member = members.Find(name);
      if (member) ++found, AtPlace(name, [&] { DemandKnown(*member, field); });
    });
    if (found < in.size()) ThrowUnknown(in, known);
  } else if constexpr (kIs<T, std::optional> || (kIs<T, std::shared_ptr> && !kIsResource<T>)) {
    DemandKnown(in, *value);
  } else if constexpr (kIs<T, std::vector> && !std::is_same_v<T, std::vector<bool>>) {
    for (std::size_t i = 0; i < value.size(); ++i) AtPlace(i, [&] { DemandKnown(in[i], value[i]); });
  } else if constexpr (kIs<T, OrderedMap>) {
    for (const auto& [key, item] : value) {
      const std::string name = KeyText(key);
      AtPlace(name, [&, &item = item] { DemandKnown(in[name], item); });
    }
  }
}

}

// Like in.get<Record>(), but also throws Json::exception for unknown members and nulls.
template <class Record>
Record ReadStrictly(const Json& in) {
  Record record{};
  json_binding::Read(in, record);
  json_binding::DemandKnown(in, record);
  return record;
}
