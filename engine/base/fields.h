// FIELDS(Type, a, b, c) lists a type's fields once. JSON, network messages and tests all use that list.
#pragma once

namespace fields {

consteval std::size_t Count(std::string_view names) {
  return names.empty() ? 0 : 1 + static_cast<std::size_t>(std::count(names.begin(), names.end(), ','));
}

template <std::size_t N>
consteval std::array<std::string_view, N> Split(std::string_view names) {
  std::array<std::string_view, N> result{};
  for (auto& name : result) {
    const auto comma = names.find(',');
    name = names.substr(0, comma);
    while (name.starts_with(' ')) name.remove_prefix(1);
    while (name.ends_with(' ')) name.remove_suffix(1);
    names.remove_prefix(comma == names.npos ? names.size() : comma + 1);
  }
  return result;
}

}

#define FIELDS(Type, ...) FIELDS_AFTER(void, Type __VA_OPT__(, ) __VA_ARGS__)

// For a derived record: the base's fields come first.
#define FIELDS_AFTER(Base, Type, ...)                                                           \
  using FieldsBase = Base;                                                                      \
  using FieldsType = Type;                                                                      \
  static constexpr auto kFieldNames = fields::Split<fields::Count(#__VA_ARGS__)>(#__VA_ARGS__); \
  template <class Use>                                                                          \
  void WithFields(Use&& use) {                                                                  \
    use(__VA_ARGS__);                                                                           \
  }                                                                                             \
  template <class Use>                                                                          \
  void WithFields(Use&& use) const {                                                            \
    use(__VA_ARGS__);                                                                           \
  }

// Matches types that list their own fields, but not those that only inherit a list.
template <class T>
concept HasFields = requires { typename T::FieldsType; } && std::same_as<typename T::FieldsType, T>;

// Calls visit(name, field) for each field in order of declaration.
template <class Record, class Visit>
void EachField(Record& record, Visit&& visit) {
  using Type = std::remove_const_t<Record>;
  static_assert(HasFields<Type>, "This type lists no FIELDS of its own.");
  if constexpr (!std::is_void_v<typename Type::FieldsBase>) {
    using Base = std::conditional_t<std::is_const_v<Record>, const typename Type::FieldsBase,
                                    typename Type::FieldsBase>;
    EachField(static_cast<Base&>(record), visit);
  }
  record.WithFields([&visit](auto&... field) {
    std::size_t index = 0;
    (visit(Type::kFieldNames[index++], field), ...);
  });
}
