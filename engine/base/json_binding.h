// Converts each type of field to and from JSON. Only json.h includes this file.
#pragma once

#include <bit>

// Turns values into JSON and back, choosing a branch for each static type at compile time. Write
// and Read call themselves for the parts of records, lists, maps and optionals until they reach a
// plain value. A misfit throws WrongKind deep inside; ReadFields, ReadList and ReadMap each catch
// it and pass it to ThrowWithin with their own place, so the path grows from the inside out. The
// adl_serializer near the end makes the JSON library's own conversions arrive here, while ReadJson
// calls Read directly.
class Resource;

namespace json_binding {

// Thrown if a member doesn't fit its field. The message starts with its path, such as "Bots[3]: Name".
class WrongKind : public Json::exception {
 public:
  WrongKind(std::string problem) : Json::exception(302, problem.c_str()) {}
};
[[noreturn]] void ThrowWrongKind(std::string_view expected, const Json& found);
[[noreturn]] void ThrowWithin(std::string_view member, const WrongKind& problem);
[[noreturn]] void ThrowWithin(std::size_t index, const WrongKind& problem);  // in a list

// The double with the same shortest text as the float: 0.4, not 0.4000000059604645.
double ShortestDouble(float value);

// True if T is an instance of Template, such as std::vector<int> of std::vector. The match is
// exact: a const type or a reference doesn't count.
template <class T, template <class...> class Template>
constexpr bool kIs = false;
template <template <class...> class Template, class... Args>
constexpr bool kIs<Template<Args...>, Template> = true;

// Resources are read from their paths, by from_json in engine/storage/resources.h.
template <class T>
constexpr bool kIsResource = false;
template <class T>
constexpr bool kIsResource<std::shared_ptr<T>> = std::derived_from<T, Resource>;

template <class T>
constexpr bool kIsFloats = std::is_same_v<T, Vec2> || std::is_same_v<T, Vec3> || std::is_same_v<T, Color>;
// An array of the same size as T, so that std::bit_cast can convert between them: two floats for
// Vec2, three for Vec3.
template <class T>
using FloatsOf = std::array<float, sizeof(T) / sizeof(float)>;

// Finds members by name. They usually have the same order as the fields, so each search starts where the last
// one ended.
class MemberSearch {
 public:
  // Keeps a view of the members, not a copy: the JSON object must outlive the search and mustn't
  // change during it.
  explicit MemberSearch(const Json::object_t& members) : members_(members) {}
  // Returns null after one full round without a match, which leaves next_ where it was. With
  // members A, B, C, a search for C after A looks at B and C; a following one for B looks at A and
  // B.
  const Json* Find(std::string_view name) {
    for (std::size_t i = 0; i < members_.size(); ++i) {
      const auto& [itsName, member] = members_[next_];
      next_ = next_ + 1 == members_.size() ? 0 : next_ + 1;
      if (itsName == name) return &member;
    }
    return nullptr;
  }

 private:
  std::span<const Json::object_t::value_type> members_;
  std::size_t next_ = 0;
};

// JSON only has text as member names, so numbers and enums become decimal text, which KeyFrom
// reads back.
template <class K>
std::string KeyText(const K& key) {
  if constexpr (std::is_enum_v<K>) {
    return std::to_string(static_cast<std::int64_t>(key));
  } else if constexpr (std::is_integral_v<K>) {
    return std::to_string(key);
  } else {
    return key;
  }
}
template <class K>
K KeyFrom(const std::string& text) {
  if constexpr (std::is_enum_v<K>) {
    // Unlike enum values, enum keys can't be read from their names, only from numbers.
    return static_cast<K>(KeyFrom<std::underlying_type_t<K>>(text));
  } else if constexpr (std::is_integral_v<K>) {
    K number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // from_chars stops at the first character that doesn't fit, so "12x" gives 12 without an
    // error. Comparing the end refuses it.
    if (error != std::errc() || end != text.data() + text.size()) ThrowWrongKind("a number as key", text);
    return number;
  } else {
    return text;
  }
}

template <class T>
void Write(Json& out, const T& value) {
  if constexpr (HasFields<T>) {
    out = Json::object();
    // Appending to the vector beneath the object skips the search for an equal name that the
    // object's own insertion does, so the time stays linear. The names must therefore be distinct.
    auto& members = out.template get_ref<Json::object_t&>();
    members.reserve(T::kFieldNames.size());
    EachField(value, [&members](std::string_view name, const auto& field) {
      // The new member starts as null and is then filled in place, so no finished value needs to
      // be moved.
      Write(members.emplace_back(name, nullptr).second, field);
    });
  } else if constexpr (kIs<T, std::optional> || kIs<T, std::shared_ptr>) {
    if (value) {
      Write(out, *value);
    } else {
      out = nullptr;
    }
  } else if constexpr (kIs<T, std::vector>) {
    out = Json::array();
    auto& items = out.template get_ref<Json::array_t&>();
    items.reserve(value.size());
    for (const typename T::value_type& item : value) Write(items.emplace_back(), item);
  } else if constexpr (kIs<T, OrderedMap>) {
    out = Json::object();
    auto& members = out.template get_ref<Json::object_t&>();
    members.reserve(value.Size());
    for (const auto& [key, item] : value) Write(members.emplace_back(KeyText(key), nullptr).second, item);
  } else if constexpr (std::is_enum_v<T>) {
    out = static_cast<std::int64_t>(value);
  } else if constexpr (std::is_same_v<T, float>) {
    out = ShortestDouble(value);
  } else if constexpr (std::is_same_v<T, DateTime>) {
    out = value.ToIso();
  } else if constexpr (kIsFloats<T>) {
    out = Json::array();
    for (const float part : std::bit_cast<FloatsOf<T>>(value)) out.push_back(ShortestDouble(part));
  } else {
    out = value;
  }
}

// Declared early because the helpers below and Read call each other.
template <class T>
void Read(const Json& in, T& value);

// Loops over the fields, not the members, so unknown members are never looked at. If a field
// fails, those before it have already been changed.
template <class T>
void ReadFields(const Json& in, T& record) {
  if (!in.is_object()) ThrowWrongKind("an object", in);
  MemberSearch members(in.get_ref<const Json::object_t&>());
  std::string_view current;
  try {
    EachField(record, [&](std::string_view name, auto& field) {
      current = name;
      if (const Json* member = members.Find(name)) Read(*member, field);
    });
  } catch (const WrongKind& problem) {
    ThrowWithin(current, problem);
  }
}

template <class T>
void ReadList(const Json& in, std::vector<T>& list) {
  list.clear();
  if (in.is_null()) return;
  if (!in.is_array()) ThrowWrongKind("a list", in);
  list.reserve(in.size());
  try {
    for (const Json& item : in) {
      // An item is added only after it was read, so in the catch block the list's size is the
      // index of the failing one: for [1, 2, "x"] in a list of numbers, that is 2. A null item
      // leaves a number at 0.
      T made{};
      Read(item, made);
      list.push_back(std::move(made));
    }
  } catch (const WrongKind& problem) {
    ThrowWithin(list.size(), problem);
  }
}

template <class K, class V>
void ReadMap(const Json& in, OrderedMap<K, V>& map) {
  map.Clear();
  if (in.is_null()) return;
  if (!in.is_object()) ThrowWrongKind("an object", in);
  std::string_view current;
  try {
    for (const auto& [key, item] : in.get_ref<const Json::object_t&>()) {
      current = key;
      // KeyFrom runs inside the try block, too, so a bad key is reported with its name.
      Read(item, map[KeyFrom<K>(key)]);
    }
  } catch (const WrongKind& problem) {
    ThrowWithin(current, problem);
  }
}

template <class T>
void ReadWholeNumber(const Json& in, T& value) {
  const auto take = [&value](auto number) {
    // Compares by value, without converting signs: for an 8-bit unsigned field, both -1 and 300
    // are refused instead of wrapping to 255 and 44.
    if (!std::in_range<T>(number)) return false;
    value = static_cast<T>(number);
    return true;
  };
  // Must come first, because the library also hands out unsigned numbers as signed ones. Those
  // from 2^63 up would then turn negative.
  if (const auto* natural = in.get_ptr<const Json::number_unsigned_t*>()) {
    if (take(*natural)) return;
  } else if (const auto* whole = in.get_ptr<const Json::number_integer_t*>()) {
    if (take(*whole)) return;
  } else if (const auto* real = in.get_ptr<const Json::number_float_t*>()) {  // 5.0 is a whole number, too
    // Below 2^53 a double holds whole numbers exactly, and the cast can't overflow. 5.0 passes as
    // 5, 5.5 differs from its truncation, and NaN fails the first comparison.
    if (std::abs(*real) < 0x1p53 && *real == std::trunc(*real) && take(static_cast<std::int64_t>(*real)))
      return;
  }
  ThrowWrongKind("a whole number within the field's range", in);
}

template <class T>
void ReadEnum(const Json& in, T& value) {
  if (in.is_string()) {
    const auto named = EnumFrom<T>(in.get_ref<const std::string&>());
    if (!named) ThrowWrongKind("a name or number of " + TypeName<T>(), in);
    value = *named;
  } else {
    // The number only has to fit the underlying type; one that matches no enumerator is accepted.
    std::underlying_type_t<T> number{};
    ReadWholeNumber(in, number);
    value = static_cast<T>(number);
  }
}

template <class T>
void ReadFloats(const Json& in, T& value) {
  std::vector<float> parts;
  ReadList(in, parts);
  // Starts from the current value, so a color given as three numbers keeps its alpha: [1, 0, 0]
  // read into {1, 1, 1, 0.5} gives {1, 0, 0, 0.5}.
  auto all = std::bit_cast<FloatsOf<T>>(value);
  const bool alphaLeftOut = std::is_same_v<T, Color> && parts.size() == 3;
  if (parts.size() != all.size() && !alphaLeftOut) ThrowWrongKind("as many numbers as the field has", in);
  std::copy(parts.begin(), parts.end(), all.begin());
  value = std::bit_cast<T>(all);
}

// The order of the branches matters: types that null clears must be handled before the general
// test for null, and the others after it.
template <class T>
void Read(const Json& in, T& value) {
  // Null clears values of the types from here to std::string.
  if constexpr (std::is_same_v<T, Json>) {
    value = in;
  } else if constexpr (kIs<T, std::optional>) {
    // Clearing first means that a nested record starts from its defaults, not from what the
    // optional held before.
    value.reset();
    // For a record nested in another one, clang can't compile `emplace()` without an argument.
    if (!in.is_null()) Read(in, value.emplace(typename T::value_type()));
  } else if constexpr (kIsResource<T>) {
    value = nullptr;
    if (!in.is_null()) from_json(in, value);
  } else if constexpr (kIs<T, std::shared_ptr>) {
    value = nullptr;
    if (in.is_null()) return;
    // Fills a new object instead of the old one, which other pointers may share. If reading
    // throws, the field stays null.
    auto made = std::make_shared<typename T::element_type>();
    Read(in, *made);
    value = std::move(made);
  } else if constexpr (kIs<T, std::vector>) {
    ReadList(in, value);
  } else if constexpr (kIs<T, OrderedMap>) {
    ReadMap(in, value);
  } else if constexpr (std::is_same_v<T, std::string>) {
    value.clear();
    if (in.is_null()) return;
    if (!in.is_string()) ThrowWrongKind("a text", in);
    value = in.get_ref<const std::string&>();
  } else if (in.is_null()) {
    return;  // values of the types below keep their value
  } else if constexpr (HasFields<T>) {
    ReadFields(in, value);
  } else if constexpr (std::is_same_v<T, bool>) {
    // Comes before the integral types, because bool is one of them. The numbers 0 and 1 are
    // refused.
    if (!in.is_boolean()) ThrowWrongKind("a flag", in);
    value = in.get<bool>();
  } else if constexpr (std::is_enum_v<T>) {
    ReadEnum(in, value);
  } else if constexpr (std::is_integral_v<T>) {
    ReadWholeNumber(in, value);
  } else if constexpr (std::is_floating_point_v<T>) {
    if (!in.is_number()) ThrowWrongKind("a number", in);
    const double number = in.get<double>();
    // Checked before the cast, because a float can't hold a number such as 1e39.
    if (std::abs(number) > std::numeric_limits<T>::max())
      ThrowWrongKind("a number within the field's range", in);
    value = static_cast<T>(number);
  } else if constexpr (std::is_same_v<T, DateTime>) {
    const auto date = in.is_string() ? DateTime::FromIso(in.get_ref<const std::string&>()) : std::nullopt;
    if (!date) ThrowWrongKind("a date", in);
    value = *date;
  } else if constexpr (kIsFloats<T>) {
    ReadFloats(in, value);
  } else {
    in.get_to(value);  // a class with its own conversions
  }
}

// The types whose conversion is taken over from the library. Plain whole numbers, flags and texts
// aren't among them: they reach Write and Read only as parts of these types, or through ReadJson.
template <class T>
concept Bound = HasFields<T> || kIs<T, std::optional> || kIs<T, std::shared_ptr> || kIs<T, std::vector> ||
                kIs<T, OrderedMap> || kIsFloats<T> || std::is_same_v<T, float> || std::is_same_v<T, DateTime>;

}

template <class T>
  requires json_binding::Bound<T>
struct nlohmann::adl_serializer<T, void> {
  static void to_json(Json& out, const T& value) { json_binding::Write(out, value); }
  static void from_json(const Json& in, T& value) { json_binding::Read(in, value); }
};

template <class T>
std::optional<T> ReadJson(std::string_view text, std::string_view origin) {
  const std::optional<Json> parsed = ParseJson(text, origin);
  if (!parsed) return {};
  try {
    T value{};
    json_binding::Read(*parsed, value);
    return value;
  } catch (const Json::exception& problem) {
    // Catches the library's exceptions as well as WrongKind, since classes with their own
    // conversions may throw those. The partly filled value is dropped.
    Log::Warning(std::string(origin) + ": " + problem.what());
    return {};
  }
}
