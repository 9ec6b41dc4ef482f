// Writes and reads lists of values: an object's state, streamed many times per second, and the arguments of
// calls.
#pragma once

#include "engine/base/fields.h"
#include "services/rooms/value.h"

class StreamWriter {
 public:
  StreamWriter() { values_.reserve(kUsualValues); }

  template <class... T>
  void Write(const T&... values) {
    (WriteOne(values), ...);
  }
  const Values& Written() const { return values_; }

 private:
  static constexpr std::size_t kUsualValues = 16;  // initial capacity; few messages hold more

  template <class T>
  void WriteOne(const T& value) {
    if constexpr (HasFields<T>) {
      EachField(value, [this](std::string_view, const auto& field) { WriteOne(field); });
    } else if constexpr (std::is_enum_v<T>) {
      values_.emplace_back(std::string(EnumName(value)));
    } else {
      values_.emplace_back(value);
    }
  }
  Values values_;
};

class StreamReader {
 public:
  explicit StreamReader(const Values& values) : values_(values) {}

  // Returns false at the end of the list or if a value has another type; all later reads then fail, too. The
  // values before that are set.
  template <class... T>
  bool Read(T&... values) {
    return (ReadOne(values) && ...);
  }
  bool AtEnd() const { return next_ == values_.size(); }

 private:
  template <class T>
  bool ReadOne(T& value) {
    if constexpr (HasFields<T>) {
      bool read = true;
      EachField(value, [&](std::string_view, auto& field) { read = read && ReadOne(field); });
      return read;
    } else if constexpr (std::is_enum_v<T>) {
      std::string name;
      const auto known = ReadOne(name) ? EnumFrom<T>(name) : std::nullopt;
      if (known) value = *known;
      return known.has_value();
    } else {
      return ReadValue(value);
    }
  }
  template <class T>
  bool ReadValue(T& value) {
    const T* found = next_ < values_.size() ? std::get_if<T>(&values_[next_]) : nullptr;
    if (!found) return next_ = values_.size(), false;
    value = *found;
    return ++next_, true;
  }
  const Values& values_;
  std::size_t next_ = 0;
};
