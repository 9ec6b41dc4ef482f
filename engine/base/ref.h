// References to scene objects and components, which may be destroyed at any time.
#pragma once

#include "engine/base/object.h"

// Thrown when an empty reference is used. This aborts only the current call; the game continues.
struct EmptyReference : std::logic_error {
  using std::logic_error::logic_error;
};
[[noreturn]] void ThrowEmptyReference(const std::type_info& type);

template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* object) {
    const Object* base = AsObject(object);
    if (base) slot_ = base->slot_, generation_ = base->generation_;
  }
  template <class U>
    requires(!std::same_as<U, T> && std::derived_from<U, T>)
  Ref(const Ref<U>& other) : slot_(other.slot_), generation_(other.generation_) {}

  // Null if the object has been destroyed.
  T* Get() const {
    Object* object = ObjectTable::Find(slot_, generation_);
    if constexpr (std::is_base_of_v<Object, T>) {
      return static_cast<T*>(object);
    } else {
      return dynamic_cast<T*>(object);  // an interface that a component implements
    }
  }
  T* operator->() const {
    T* object = Get();
    if (!object) ThrowEmptyReference(typeid(T));
    return object;
  }
  T& operator*() const { return *operator->(); }
  explicit operator bool() const { return ObjectTable::Find(slot_, generation_) != nullptr; }

  // Equal if they have the same target, even a destroyed one, so that it can still be found in lists.
  bool operator==(const Ref&) const = default;
  bool operator==(std::nullptr_t) const { return !*this; }

  std::size_t Hash() const { return (std::size_t{generation_} << 32) | slot_; }

 private:
  template <class U>
  friend class Ref;
  static const Object* AsObject(const T* object) {
    if constexpr (std::is_base_of_v<Object, T>) {
      return object;
    } else {
      return dynamic_cast<const Object*>(object);
    }
  }
  std::uint32_t slot_ = 0, generation_ = 0;
};

template <class T>
struct std::hash<Ref<T>> {
  std::size_t operator()(const Ref<T>& ref) const { return std::hash<std::size_t>()(ref.Hash()); }
};

// Wraps a callback so that it does nothing once its owner has been destroyed. Needed if the callback may
// outlive its owner.
template <class F>
auto IfAlive(Object* owner, F answer) {
  return [owner = Ref<Object>(owner), answer = std::move(answer)]<class... Args>(Args&&... args) mutable {
    if (owner) answer(std::forward<Args>(args)...);
  };
}
