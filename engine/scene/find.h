// Making, finding and ending objects.
#pragma once

#include "engine/scene/scene_object.h"

SceneObject& Create(std::string name);  // a new root in the active scene

// Takes effect at the end of the frame, or the given seconds later. Until then the object works on, is found,
// and every Ref to it is full. None is no error.
void Destroy(SceneObject* object, float seconds = 0);
void Destroy(Component* component, float seconds = 0);
// Hooks and references end inside this call; memory is kept to the frame's end.
void DestroyNow(SceneObject* object);
void KeepAcrossScenes(SceneObject& root);  // with all that hangs below it when the scene ends

// On active objects in tree order, the active scene before the persistent ones.
const std::vector<SceneObject*>& PersistentRoots();
const std::vector<SceneObject*>& SceneRoots();

template <class T>
T* Find() {
  for (const auto* roots : {&SceneRoots(), &PersistentRoots()}) {
    for (const SceneObject* root : *roots) {
      if (T* found = root->GetBelow<T>()) return found;
    }
  }
  return nullptr;
}
template <class T>
std::vector<T*> FindAll() {
  std::vector<T*> found;
  for (const auto* roots : {&SceneRoots(), &PersistentRoots()}) {
    for (const SceneObject* root : *roots) {
      const auto below = root->GetAllBelow<T>();
      found.insert(found.end(), below.begin(), below.end());
    }
  }
  return found;
}
SceneObject* FindByName(std::string_view name);
SceneObject* FindByTag(std::string_view tag);
std::vector<SceneObject*> FindAllByTag(std::string_view tag);
