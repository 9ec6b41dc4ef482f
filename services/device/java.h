// The part of the device's Java side that the game uses: a table of classes and their members.
//
//   const JavaObject locale = JavaClass("java/util/Locale").CallStatic<JavaObject>("getDefault");
//   locale.Call<std::string>("getLanguage");
//
// Class names may use dots or slashes. An unknown class or member throws a JavaError.
#pragma once

#include "engine/base/event.h"

struct JavaValue;
struct JavaError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// A reference to a Java object; empty for null. Calling a method of an empty one throws.
class JavaObject {
 public:
  struct Instance;
  JavaObject() = default;
  explicit JavaObject(std::shared_ptr<Instance> instance) : instance_(std::move(instance)) {}
  template <class... Args>
  static JavaObject New(std::string_view className, const Args&... args);

  explicit operator bool() const { return instance_ != nullptr; }
  bool operator==(const JavaObject&) const = default;
  const std::shared_ptr<Instance>& Get() const { return instance_; }
  std::string ClassName() const;  // with dots

  template <class T = void, class... Args>
  T Call(std::string_view method, const Args&... args) const;
  template <class T, class... Args>  // for methods that share a name
  T CallBySignature(std::string_view method, std::string_view signature, const Args&... args) const;
  template <class T>
  T Field(std::string_view field) const;

 private:
  std::shared_ptr<Instance> instance_;
};

// The values passed to and from Java.
struct JavaValue : std::variant<std::monostate, bool, int, double, std::string, JavaObject> {
  using variant::variant;
  JavaValue(const char* text) : variant(std::string(text)) {}
  template <class T>
  T As() const;  // throws a JavaError if the type is different
};
using JavaValues = std::vector<JavaValue>;

class JavaClass {
 public:
  explicit JavaClass(std::string_view name);
  const std::string& Name() const { return name_; }  // with dots

  template <class T = void, class... Args>
  T CallStatic(std::string_view method, const Args&... args) const;
  template <class T>
  T StaticField(std::string_view field) const;

 private:
  std::string name_;
};

// Implements a Java interface in C++. Pass Object() to Java. Must outlive all calls.
class JavaProxy {
 public:
  explicit JavaProxy(std::string_view interfaceName);
  virtual ~JavaProxy();
  const JavaObject& Object() const { return object_; }
  virtual JavaValue WhenCalled(std::string_view method, const JavaValues& args) = 0;

 private:
  JavaObject object_;
};

namespace Java {

inline constexpr const char* kPlayerClass = "com.rookfall.engine.Player";  // has the field "currentActivity"

JavaObject Runnable(std::function<void()> work);  // for the activity's "runOnUiThread": runs in a later frame
void Tell(const JavaObject& listener, std::string_view method, const JavaValues& args);  // ignored if empty

// For tests: replace the result of a member, and observe all calls.
using Member = std::function<JavaValue(const JavaObject& object, const JavaValues& args)>;
void Answer(std::string_view className, std::string_view member, JavaValue value);
void Answer(std::string_view className, std::string_view member, Member function);
struct Called {
  std::string className, member;
  JavaValues args;
};
extern Event<Called> OnCalled;

JavaValue Invoke(const std::string& className, const JavaObject& object, std::string_view member,
                 const JavaValues& args);  // used by the templates below

}

template <class T>
T JavaValue::As() const {
  if constexpr (std::is_void_v<T>) {
    return;
  } else if constexpr (std::same_as<T, JavaValue>) {
    return *this;
  } else {
    if (const T* value = std::get_if<T>(this)) return *value;
    if (std::holds_alternative<std::monostate>(*this)) return T();  // null
    throw JavaError("The Java side returned a value of another type");
  }
}
template <class... Args>
JavaObject JavaObject::New(std::string_view className, const Args&... args) {
  return JavaClass(className).CallStatic<JavaObject>("new", args...);
}
template <class T, class... Args>
T JavaObject::Call(std::string_view method, const Args&... args) const {
  return Java::Invoke(ClassName(), *this, method, {JavaValue(args)...}).template As<T>();
}
template <class T, class... Args>
T JavaObject::CallBySignature(std::string_view method, std::string_view, const Args&... args) const {
  return Call<T>(method, args...);
}
template <class T>
T JavaObject::Field(std::string_view field) const {
  return Call<T>(field);
}
template <class T, class... Args>
T JavaClass::CallStatic(std::string_view method, const Args&... args) const {
  return Java::Invoke(name_, {}, method, {JavaValue(args)...}).template As<T>();
}
template <class T>
T JavaClass::StaticField(std::string_view field) const {
  return CallStatic<T>(field);
}
