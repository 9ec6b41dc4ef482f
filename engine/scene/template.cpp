/*
 * Creates scene objects from registered build functions. Both forms of Instantiate() go through
 * Copy(), which makes a root, lets the template fill it, applies the pose and the caller's
 * callback, and activates it last. While a build runs, its root is kept in a variable, where
 * from_json() finds it to look up children by path.
 */
#include "engine/scene/template.h"

#include "engine/scene/life.h"

std::shared_ptr<Template> Template::Register(const std::string& path, Build build) {
  auto made = std::make_shared<Template>(std::move(build));
  Resources::Add(path, made);
  return made;
}

namespace {

SceneObject* underConstruction = nullptr;

// A template may create another one while it is being built.
struct Construction {
  // Keeps the root of the outer build, which the destructor puts back even if the inner build
  // throws.
  explicit Construction(SceneObject& root) : around(std::exchange(underConstruction, &root)) {}
  ~Construction() { underConstruction = around; }
  SceneObject* const around;
};

template <class Place>
SceneObject& Copy(const Template& what, SceneObject* parent, const BeforeWaking& beforeWaking,
                  const Place& place) {
  SceneObject& copy = Life::Make(what.Name(), parent, true);
  try {
    {
      const Construction construction(copy);
      what.build(copy);
    }
    place(copy);
    if (beforeWaking) beforeWaking(copy);
  } catch (...) {
    // If the build, the pose or the callback throws, the unfinished copy is ended before the
    // caller gets the exception.
    Life::End(copy);
    throw;
  }
  Life::ActivateBuilt(copy);
  return copy;
}

}

SceneObject* Template::UnderConstruction() {
  return underConstruction;
}

SceneObject& Instantiate(const Template& what, SceneObject* parent, const BeforeWaking& beforeWaking) {
  return Copy(what, parent, beforeWaking, [](SceneObject&) {});
}
SceneObject& Instantiate(const Template& what, Vec3 position, Quat rotation, SceneObject* parent,
                         const BeforeWaking& beforeWaking) {
  return Copy(what, parent, beforeWaking, [&](SceneObject& copy) { copy.SetPose(position, rotation); });
}

const Template& TemplateAt(const std::string& path) {
  if (const auto found = Resources::Load<Template>(path)) return *found;  // Resources keeps it alive
  throw std::runtime_error("There is no template " + path);
}
