// The templates of SceneObject. Only scene_object.h includes this file.
#pragma once

// Returns the component as a T, or null. This is called hundreds of times per frame, mostly for the same few
// classes. Because dynamic_cast is slow, each T remembers the answers for some of them.
template <class T>
T* ComponentAs(Component& component) {
  // A class derived from Component can be reached by static_cast once its type is known. An
  // unrelated interface can't, so it takes the dynamic_cast each time.
  if constexpr (std::is_base_of_v<Component, T>) {
    struct Answer {
      const std::type_info* type;
      bool isOne;
    };
    static std::array<Answer, 8> known;
    const std::type_info& type = typeid(component);
    // Addresses of type_info objects are multiples of their alignment. Where the hash is the
    // address itself, dividing spreads neighbours over the slots: with alignment 8, addresses 64
    // and 72 get slots 0 and 1.
    Answer& answer = known[std::hash<const void*>()(&type) / alignof(std::type_info) % known.size()];
    // An unused slot has a null type and so never matches. Two classes that share a slot replace
    // each other's answer, which costs time but never gives a wrong result.
    if (answer.type != &type) answer = {&type, dynamic_cast<T*>(&component) != nullptr};
    return answer.isOne ? static_cast<T*>(&component) : nullptr;
  } else {
    return dynamic_cast<T*>(&component);  // an interface
  }
}

template <class T, class... Args>
T& SceneObject::Add(Args&&... args) {
  static_assert(std::is_base_of_v<Component, T>);
  SceneObject*& place = UnderConstruction();
  // A component's constructor may itself add components, so the outer object is remembered and put
  // back afterwards, also when the constructor throws.
  SceneObject* const outer = std::exchange(place, this);
  std::unique_ptr<T> component;
  try {
    component = std::make_unique<T>(std::forward<Args>(args)...);
  } catch (...) {
    place = outer;
    throw;
  }
  place = outer;
  // Taken before the move empties the pointer. The component itself stays where it is in memory.
  T& added = *component;
  Adopt(std::move(component), FrameHooksOf<T>::value);
  return added;
}

template <class T>
T* SceneObject::Get() const {
  for (Component* component : components_) {
    if (T* found = ComponentAs<T>(*component)) return found;
  }
  return nullptr;
}

template <class T>
std::vector<T*> SceneObject::GetAll() const {
  std::vector<T*> found;
  for (Component* component : components_) {
    if (T* one = ComponentAs<T>(*component)) found.push_back(one);
  }
  return found;
}

template <class T>
T* SceneObject::GetBelow(bool withInactive) const {
  // An object is active only if all its parents are, so nothing below an inactive one needs a
  // look.
  if (!withInactive && !active_) return nullptr;
  if (T* found = Get<T>()) return found;
  for (const SceneObject* child : children_) {
    if (T* found = child->GetBelow<T>(withInactive)) return found;
  }
  return nullptr;
}

template <class T>
std::vector<T*> SceneObject::GetAllBelow(bool withInactive) const {
  std::vector<T*> found;
  // The lambda receives itself as an argument in order to recurse, and all levels fill the same
  // vector.
  const auto collect = [&](const auto& self, const SceneObject& object) -> void {
    if (!withInactive && !object.active_) return;
    for (Component* component : object.components_) {
      if (T* one = ComponentAs<T>(*component)) found.push_back(one);
    }
    for (const SceneObject* child : object.children_) self(self, *child);
  };
  collect(collect, *this);
  return found;
}

template <class T>
T* SceneObject::GetAbove() const {
  for (const SceneObject* object = this; object; object = object->parent_) {
    if (T* found = object->Get<T>()) return found;
  }
  return nullptr;
}

template <class T>
T* Component::Get() const {
  // Defined here because it needs the complete SceneObject class.
  return owner_->Get<T>();
}
