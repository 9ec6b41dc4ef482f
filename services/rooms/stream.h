// What the controller of an object tells the others about it many times a second.
#pragma once

#include "services/rooms/value.h"

class StreamWriter {
 public:
  template <class... T>
  void Write(const T&... values) {
    (values_.emplace_back(values), ...);
  }
  const Values& Written() const { return values_; }

 private:
  Values values_;
};

class StreamReader {
 public:
  explicit StreamReader(const Values& values) : values_(values) {}

  // False once the end is reached or a value has another type, and from then on. What came before it is set.
  template <class... T>
  bool Read(T&... values) {
    return (ReadOne(values) && ...);
  }

 private:
  template <class T>
  bool ReadOne(T& value) {
    const T* found = next_ < values_.size() ? std::get_if<T>(&values_[next_]) : nullptr;
    if (!found) return next_ = values_.size(), false;
    value = *found;
    return ++next_, true;
  }
  const Values& values_;
  std::size_t next_ = 0;
};
