// Creates the widgets of a view.
#pragma once

#include "engine/base/fields.h"
#include "engine/ui/widget.h"

inline SceneObject& ObjectOf(SceneObject& object) {
  return object;
}
inline SceneObject& ObjectOf(const Component& component) {
  return component.Owner();
}

// Classes that consist of several widgets can take part by defining `static T& Build(SceneObject& object)`,
// which adds and sets them up.
template <class T>
concept HasBuild = requires(SceneObject& object) {
  { T::Build(object) } -> std::convertible_to<T&>;
};

namespace assemble {

template <class T>
struct Reference {
  static constexpr bool value = false;
};
template <class T>
struct Reference<Ref<T>> {
  static constexpr bool value = true;
  using Target = T;
};

template <class T>
concept Complete = requires { sizeof(T); };

// Returns null for any other component: such fields refer to other pages, and creating those here would make
// a second controller.
template <class T>
Ref<T> Make(SceneObject& parent, std::string_view name) {
  static_assert(Complete<T>, "Include this field's class where its view is assembled.");
  if constexpr (std::is_same_v<T, SceneObject>) {
    return &parent.AddChild(std::string(name));
  } else if constexpr (HasBuild<T>) {
    return &static_cast<T&>(T::Build(parent.AddChild(std::string(name))));
  } else if constexpr (std::is_base_of_v<Widget, T> && !std::is_abstract_v<T>) {
    return &parent.AddChild(std::string(name)).template Add<T>();
  } else {
    return {};
  }
}

}

// Creates a child for each of the view's FIELDS that is an empty reference to a scene object, a widget or a
// class with Build. The child gets the field's name. The listed fields stay empty:
//   Assemble(view, {&view.countdown});
template <class View>
void Assemble(View& view, std::initializer_list<const void*> leftEmpty = {}) {
  EachField(view, [&]<class Field>(std::string_view name, Field& field) {
    if constexpr (assemble::Reference<Field>::value) {
      const bool wanted = std::find(leftEmpty.begin(), leftEmpty.end(), &field) == leftEmpty.end();
      if (wanted && !field)
        field = assemble::Make<typename assemble::Reference<Field>::Target>(view.Owner(), name);
    }
  });
}

// Moves parts of a view under another one, in this order. Their places are then relative to it.
//   Gather(view.popup, view.title, view.btnClose);
template <class Parent, class... Parts>
void Gather(const Ref<Parent>& parent, const Ref<Parts>&... parts) {
  (ObjectOf(*parts).SetParent(&ObjectOf(*parent), Keep::LocalPose), ...);
}
