// A field that may change at any time. Changes are counted across all such fields, so code that depends on
// hundreds of them only needs to check them after one has changed.
#pragma once

inline std::uint64_t watchedChanges = 0;

template <class T>
class Watched {
 public:
  Watched(T value) : value_(value) {}
  Watched(const Watched&) = default;
  Watched& operator=(const Watched& other) { return *this = other.value_; }
  Watched& operator=(T value) {
    if (std::exchange(value_, value) != value) ++watchedChanges;
    return *this;
  }
  operator const T&() const { return value_; }
  const T& operator*() const { return value_; }
  const T* operator->() const { return &value_; }

 private:
  T value_;
};
