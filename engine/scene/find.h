// Creates, finds and destroys objects.
#pragma once

#include "engine/scene/scene_object.h"

SceneObject& Create(std::string name);  // a new root in the active scene

// Destroys the object at the end of the frame, or after the given seconds. Until then it keeps working, can
// be found, and Refs to it stay valid. Null is ignored.
void Destroy(SceneObject* object, float seconds = 0);
void Destroy(Component* component, float seconds = 0);
// Runs the hooks and empties all Refs before it returns. Only the memory is kept until the end of the frame.
void DestroyNow(SceneObject* object);
void KeepAcrossScenes(SceneObject& root);  // including everything below it when the scene ends

// The functions below find only active objects. They search in tree order, first the active scene's roots,
// then the persistent ones.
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
