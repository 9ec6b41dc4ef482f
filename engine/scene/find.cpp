/*
 * Offers the free functions for creating, destroying and finding objects. Creation and destruction
 * are passed on to Life, which owns the lists of roots; the searches walk down from these lists
 * through active objects, the scene's first. Destroy only schedules the end, whereas DestroyNow
 * carries it out before it returns.
 */
#include "engine/scene/find.h"

#include "engine/base/log.h"
#include "engine/scene/life.h"

namespace {

// Calls visit for active objects in tree order until it returns true.
template <class Visit>
bool VisitActive(const std::vector<SceneObject*>& objects, const Visit& visit) {
  for (SceneObject* object : objects) {
    // An inactive object is skipped with everything below it. An object is visited before its
    // children, so of two matches on one branch the upper one is found.
    if (object->Active() && (visit(*object) || VisitActive(object->Children(), visit))) return true;
  }
  return false;
}

template <class Test>
SceneObject* FirstActive(const Test& test) {
  SceneObject* found = nullptr;
  const auto visit = [&](SceneObject& object) {
    if (test(object)) found = &object;
    return found != nullptr;
  };
  // The persistent roots are only searched if nothing in the scene matched.
  VisitActive(SceneRoots(), visit) || VisitActive(PersistentRoots(), visit);
  return found;
}

}

SceneObject& Create(std::string name) {
  return Life::Make(std::move(name), nullptr, false);
}

void Destroy(SceneObject* object, float seconds) {
  if (!object) return;
  seconds > 0 ? Life::DestroyLater(*object, seconds) : Life::Destroy(*object);
}
void Destroy(Component* component, float seconds) {
  if (!component) return;
  seconds > 0 ? Life::DestroyLater(*component, seconds) : Life::Destroy(*component);
}
void DestroyNow(SceneObject* object) {
  if (object) Life::End(*object);
}

void KeepAcrossScenes(SceneObject& root) {
  if (root.Parent()) {
    Log::Warning(root.Description() + " isn't a root, so it can't be kept across scenes");
    return;
  }
  Life::Keep(root);
}

const std::vector<SceneObject*>& PersistentRoots() {
  return Life::PersistentRoots();
}
const std::vector<SceneObject*>& SceneRoots() {
  return Life::SceneRoots();
}

SceneObject* FindByName(std::string_view name) {
  return FirstActive([name](const SceneObject& object) { return object.name == name; });
}
SceneObject* FindByTag(std::string_view tag) {
  return FirstActive([tag](const SceneObject& object) { return object.tag == tag; });
}
std::vector<SceneObject*> FindAllByTag(std::string_view tag) {
  std::vector<SceneObject*> found;
  const auto visit = [&](SceneObject& object) {
    if (object.tag == tag) found.push_back(&object);
    // False keeps the walk going, so all matches are collected.
    return false;
  };
  VisitActive(SceneRoots(), visit);
  VisitActive(PersistentRoots(), visit);
  return found;
}
