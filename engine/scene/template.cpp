#include "engine/scene/template.h"

#include "engine/scene/life.h"

std::shared_ptr<Template> Template::Register(const std::string& path, Build build) {
  auto made = std::make_shared<Template>(std::move(build));
  Resources::Add(path, made);
  return made;
}

namespace {

template <class Place>
SceneObject& Copy(const Template& what, SceneObject* parent, const BeforeWaking& beforeWaking,
                  const Place& place) {
  SceneObject& copy = Life::Make(what.Name(), parent, true);
  try {
    what.build(copy);
    place(copy);
    if (beforeWaking) beforeWaking(copy);
  } catch (...) {
    Life::End(copy);
    throw;
  }
  Life::WakeBuilt(copy);
  return copy;
}

}

SceneObject& Instantiate(const Template& what, SceneObject* parent, const BeforeWaking& beforeWaking) {
  return Copy(what, parent, beforeWaking, [](SceneObject&) {});
}
SceneObject& Instantiate(const Template& what, Vec3 position, Quat rotation, SceneObject* parent,
                         const BeforeWaking& beforeWaking) {
  return Copy(what, parent, beforeWaking, [&](SceneObject& copy) { copy.SetPose(position, rotation); });
}
