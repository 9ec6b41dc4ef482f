// Names of types and enum values, as in the source code. Some of them are stored or sent to other games.
#pragma once

namespace names {

std::string Readable(const std::type_info& type);  // with namespaces, separated by dots
std::string Readable(const char* mangled);         // from the compiler's name for the linker
std::string WithoutNamespaces(std::string_view readable);

template <auto Value>
consteval std::string_view OfValue() {
  // The text looks like "... [with auto Value = Team::Delta; std::string_view = ...]".
  std::string_view text = __PRETTY_FUNCTION__;
  text.remove_prefix(text.find("Value = ") + 8);
  text = text.substr(0, text.find_first_of(";]"));
  if (text.starts_with('(')) return {};  // "(Team)7": no enumerator has this value
  const auto colon = text.rfind(':');
  return colon == text.npos ? text : text.substr(colon + 1);
}

}

// The range of values whose names are known. Specialize it for enums that need a wider one.
template <class E>
struct EnumRange {
  static constexpr int lowest = -1, highest = 63;
};

namespace names {

template <class E>
constexpr auto kOfEnum = []<std::size_t... I>(std::index_sequence<I...>) {
  return std::array{OfValue<static_cast<E>(static_cast<int>(I) + EnumRange<E>::lowest)>()...};
}(std::make_index_sequence<EnumRange<E>::highest - EnumRange<E>::lowest + 1>());

}

template <class T>
std::string FullTypeName() {
  return names::Readable(typeid(T));
}
template <class T>
std::string TypeName() {
  return names::WithoutNamespaces(FullTypeName<T>());
}

// Empty if no enumerator has this value.
template <class E>
  requires std::is_enum_v<E>
constexpr std::string_view EnumName(E value) {
  const auto index = static_cast<std::int64_t>(value) - EnumRange<E>::lowest;
  return index >= 0 && index < std::ssize(names::kOfEnum<E>) ? names::kOfEnum<E>[index] : std::string_view();
}
template <class E>
  requires std::is_enum_v<E>
std::optional<E> EnumFrom(std::string_view text) {
  if (text.empty()) return {};
  const auto found = std::find(names::kOfEnum<E>.begin(), names::kOfEnum<E>.end(), text);
  if (found == names::kOfEnum<E>.end()) return {};
  return static_cast<E>(static_cast<int>(found - names::kOfEnum<E>.begin()) + EnumRange<E>::lowest);
}
