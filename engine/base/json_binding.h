// How single kinds of fields become JSON and back. Included by json.h alone.
#pragma once

namespace json_binding {

[[noreturn]] void ThrowWrongKind(std::string_view expected, const Json& found);
double ShortestDouble(
    float value);  // the double whose shortest text is the float's: 0.4, not 0.4000000059604645

template <class T>
struct IsOptional : std::false_type {};
template <class T>
struct IsOptional<std::optional<T>> : std::true_type {};
template <class T>
struct IsShared : std::false_type {};
template <class T>
struct IsShared<std::shared_ptr<T>> : std::true_type {};
template <class T>
struct IsVector : std::false_type {};
template <class T>
struct IsVector<std::vector<T>> : std::true_type {};
template <class T>
struct IsMap : std::false_type {};
template <class K, class V>
struct IsMap<OrderedMap<K, V>> : std::true_type {};

template <class T>
void Write(Json& out, const T& value);
template <class T>
void Read(const Json& in, T& value);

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
  if constexpr (std::is_enum_v<K> || std::is_integral_v<K>) {
    std::int64_t number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size()) ThrowWrongKind("a number as key", text);
    K key{};
    Read(Json(number), key);
    return key;
  } else {
    return text;
  }
}

template <class T>
void Write(Json& out, const T& value) {
  if constexpr (HasFields<T>) {
    out = Json::object();
    EachField(value,
              [&out](std::string_view name, const auto& field) { Write(out[std::string(name)], field); });
  } else if constexpr (IsOptional<T>::value || IsShared<T>::value) {
    if (value) {
      Write(out, *value);
    } else {
      out = nullptr;
    }
  } else if constexpr (IsVector<T>::value) {
    out = Json::array();
    for (const auto& item : value)
      Write(out.emplace_back(), static_cast<const typename T::value_type&>(item));
  } else if constexpr (IsMap<T>::value) {
    out = Json::object();
    for (const auto& [key, item] : value) Write(out[KeyText(key)], item);
  } else if constexpr (std::is_enum_v<T>) {
    out = static_cast<std::int64_t>(value);
  } else if constexpr (std::is_same_v<T, float>) {
    out = ShortestDouble(value);
  } else if constexpr (std::is_same_v<T, DateTime>) {
    out = value.ToIso();
  } else if constexpr (std::is_same_v<T, Vec2>) {
    out = {ShortestDouble(value.x), ShortestDouble(value.y)};
  } else if constexpr (std::is_same_v<T, Vec3>) {
    out = {ShortestDouble(value.x), ShortestDouble(value.y), ShortestDouble(value.z)};
  } else if constexpr (std::is_same_v<T, Color>) {
    out = {ShortestDouble(value.r), ShortestDouble(value.g), ShortestDouble(value.b),
           ShortestDouble(value.a)};
  } else {
    out = value;
  }
}

template <class T>
void Read(const Json& in, T& value) {
  if constexpr (std::is_same_v<T, Json>) {
    value = in;
  } else if constexpr (HasFields<T>) {
    if (in.is_null()) return;
    if (!in.is_object()) ThrowWrongKind("an object", in);
    EachField(value, [&in](std::string_view name, auto& field) {
      if (const auto member = in.find(name); member != in.end()) Read(*member, field);
    });
  } else if constexpr (IsOptional<T>::value) {
    if (in.is_null()) {
      value.reset();
    } else {
      Read(in, value.emplace());
    }
  } else if constexpr (IsShared<T>::value) {
    if (in.is_null()) {
      value = nullptr;
    } else {
      auto made = std::make_shared<typename T::element_type>();
      Read(in, *made);
      value = std::move(made);
    }
  } else if constexpr (IsVector<T>::value) {
    value.clear();
    if (in.is_null()) return;
    if (!in.is_array()) ThrowWrongKind("a list", in);
    value.reserve(in.size());
    for (const Json& item : in) {
      typename T::value_type made{};
      Read(item, made);
      value.push_back(std::move(made));
    }
  } else if constexpr (IsMap<T>::value) {
    value.Clear();
    if (in.is_null()) return;
    if (!in.is_object()) ThrowWrongKind("an object", in);
    for (const auto& [key, item] : in.items()) {
      Read(item, value[KeyFrom<std::remove_const_t<typename T::value_type::first_type>>(key)]);
    }
  } else if constexpr (std::is_same_v<T, std::string>) {
    if (in.is_null()) {
      value.clear();
    } else if (in.is_string()) {
      value = in.template get_ref<const std::string&>();
    } else {
      ThrowWrongKind("a text", in);
    }
  } else if constexpr (std::is_same_v<T, bool>) {
    if (in.is_null()) return;
    if (!in.is_boolean()) ThrowWrongKind("a flag", in);
    value = in.template get<bool>();
  } else if constexpr (std::is_enum_v<T>) {
    if (in.is_null()) return;
    std::underlying_type_t<T> number{};
    Read(in, number);
    value = static_cast<T>(number);
  } else if constexpr (std::is_integral_v<T>) {
    if (in.is_null()) return;
    if (in.is_number_unsigned() && std::in_range<T>(in.template get<std::uint64_t>())) {
      value = static_cast<T>(in.template get<std::uint64_t>());
    } else if (in.is_number_integer() && !in.is_number_unsigned() &&
               std::in_range<T>(in.template get<std::int64_t>())) {
      value = static_cast<T>(in.template get<std::int64_t>());
    } else {
      ThrowWrongKind("a whole number within its range", in);
    }
  } else if constexpr (std::is_floating_point_v<T>) {
    if (in.is_null()) return;
    if (!in.is_number()) ThrowWrongKind("a number", in);
    value = static_cast<T>(in.template get<double>());
  } else if constexpr (std::is_same_v<T, DateTime>) {
    if (in.is_null()) return;
    const auto date =
        in.is_string() ? DateTime::FromIso(in.template get_ref<const std::string&>()) : std::nullopt;
    if (!date) ThrowWrongKind("a date", in);
    value = *date;
  } else if constexpr (std::is_same_v<T, Vec2> || std::is_same_v<T, Vec3> || std::is_same_v<T, Color>) {
    std::vector<float> parts;
    Read(in, parts);
    constexpr std::size_t most = sizeof(T) / sizeof(float);
    if (parts.size() > most || parts.size() < std::min<std::size_t>(most, 3))
      ThrowWrongKind("a list of numbers", in);
    std::memcpy(static_cast<void*>(&value), parts.data(), parts.size() * sizeof(float));
  } else {
    in.get_to(value);  // a class with conversions of its own
  }
}

template <class T>
concept Bound = HasFields<T> || IsOptional<T>::value || IsShared<T>::value || IsMap<T>::value ||
    std::is_same_v<T, DateTime> || std::is_same_v<T, Vec2> || std::is_same_v<T, Vec3> ||
    std::is_same_v<T, Color>;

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
    Log::Warning(std::string(origin) + ": " + problem.what());
    return {};
  }
}
