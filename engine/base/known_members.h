// Members that a record doesn't know. Stored data and peers may send some; in the game's own files they are
// slips of the pen, which would leave a field at its default without a word.
#pragma once

#include "engine/base/json.h"

namespace json_binding {

[[noreturn]] void ThrowUnknown(const Json& in, const std::vector<std::string_view>& known);

template <class T>
void DemandKnown(const Json& in, const T& value) {
  if (in.is_null()) throw WrongKind("is empty");
  if constexpr (HasFields<T>) {
    MemberSearch members(in.get_ref<const Json::object_t&>());
    std::vector<std::string_view> known;
    std::size_t found = 0;
    try {
      EachField(value, [&](std::string_view name, const auto& field) {
        known.push_back(name);
        if (const Json* member = members.Find(name)) ++found, DemandKnown(*member, field);
      });
    } catch (const WrongKind& problem) {
      ThrowWithin(known.back(), problem);
    }
    if (found < in.size()) ThrowUnknown(in, known);
  } else if constexpr (kIs<T, std::optional> || (kIs<T, std::shared_ptr> && !kIsResource<T>)) {
    DemandKnown(in, *value);
  } else if constexpr (kIs<T, std::vector> && !std::is_same_v<T, std::vector<bool>>) {
    std::size_t place = 0;
    try {
      for (; place < value.size(); ++place) DemandKnown(in[place], value[place]);
    } catch (const WrongKind& problem) {
      ThrowWithin(place, problem);
    }
  } else if constexpr (kIs<T, OrderedMap>) {
    std::string current;
    try {
      for (const auto& [key, item] : value) current = KeyText(key), DemandKnown(in[current], item);
    } catch (const WrongKind& problem) {
      ThrowWithin(current, problem);
    }
  }
}

}

// As in.get<Record>(), but also throws a Json::exception for an unknown member or a null.
template <class Record>
Record ReadStrictly(const Json& in) {
  Record record{};
  json_binding::Read(in, record);
  json_binding::DemandKnown(in, record);
  return record;
}
