// Named variables that the tasks of a behaviour tree share.
#pragma once

#include <any>

#include "engine/base/names.h"
#include "engine/base/text.h"
#include "engine/scene/scene_object.h"

// A value of any type, to read or write a variable whose type isn't known. Can be empty.
class AnyValue {
 public:
  AnyValue() = default;
  AnyValue(std::nullptr_t) {}
  template <class T>
  AnyValue(T* object) : AnyValue(Ref<T>(object)) {}
  template <class T>
  AnyValue(const Ref<T>& object) : value_(Ref<Object>(dynamic_cast<Object*>(object.Get()))) {}
  template <class T>
    requires(!std::same_as<T, AnyValue>)
  AnyValue(T value) : value_(std::move(value)) {}

  // Copies the value to `target` if their types match, and returns whether they do. An object fits references
  // to any class or interface that it has. An empty value fits every reference.
  template <class T>
  bool Store(T& target) const;

 private:
  std::any value_;
};

class SharedVariable {
 public:
  virtual ~SharedVariable() = default;
  virtual AnyValue GetValue() const = 0;
  // Returns false, and keeps the old value, if the type doesn't match.
  virtual bool SetValue(const AnyValue& value) = 0;
  virtual std::string ToString() const = 0;  // "null" if empty
  virtual bool IsEmpty() const = 0;
  std::string TypeName() const;  // the name used in tree files
};

// Derive the game's own variable types from this. Tree files refer to them by the names of their classes.
template <class T>
class SharedVariableOf : public SharedVariable {
 public:
  T mValue{};

  T& Value() { return mValue; }
  const T& Value() const { return mValue; }
  AnyValue GetValue() const override { return mValue; }
  bool SetValue(const AnyValue& value) override { return value.Store(mValue); }
  std::string ToString() const override;
  bool IsEmpty() const override;
};

class SharedTransform : public SharedVariableOf<Ref<SceneObject>> {};
class SharedObject : public SharedVariableOf<Ref<Object>> {};
class SharedVector3 : public SharedVariableOf<Vec3> {};
class SharedFloat : public SharedVariableOf<float> {};
class SharedBool : public SharedVariableOf<bool> {};

namespace shared_variable {

template <class T>
struct IsRef : std::false_type {};
template <class T>
struct IsRef<Ref<T>> : std::true_type {
  using Target = T;
};
template <class T>
concept Nullable = IsRef<T>::value || requires(const T& value) {
  { value == nullptr } -> std::convertible_to<bool>;
};

}

template <class T>
bool AnyValue::Store(T& target) const {
  if constexpr (shared_variable::Nullable<T>) {
    if (!value_.has_value()) {
      target = {};
      return true;
    }
  }
  if constexpr (shared_variable::IsRef<T>::value) {
    const auto* stored = std::any_cast<Ref<Object>>(&value_);
    if (!stored) return false;
    Object* object = stored->Get();
    auto* fitting = dynamic_cast<typename shared_variable::IsRef<T>::Target*>(object);
    if (object && !fitting) return false;
    target = fitting;
    return true;
  } else {
    const T* stored = std::any_cast<T>(&value_);
    if (stored) target = *stored;
    return stored != nullptr;
  }
}

template <class T>
bool SharedVariableOf<T>::IsEmpty() const {
  if constexpr (shared_variable::Nullable<T>) {
    return mValue == nullptr;
  } else {
    return false;
  }
}

template <class T>
std::string SharedVariableOf<T>::ToString() const {
  if (IsEmpty()) return "null";
  if constexpr (shared_variable::IsRef<T>::value) {
    return dynamic_cast<const Object&>(*mValue).Description();
  } else if constexpr (shared_variable::Nullable<T>) {
    return ::TypeName<std::remove_cvref_t<decltype(*mValue)>>();
  } else if constexpr (std::is_enum_v<T>) {
    return std::string(EnumName(mValue));
  } else if constexpr (std::same_as<T, Vec3>) {
    return Format("({0:0.0##}, {1:0.0##}, {2:0.0##})", mValue.x, mValue.y, mValue.z);
  } else {
    return ToText(mValue);
  }
}
