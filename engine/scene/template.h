// An object that can be created many times: a function that builds it, registered under a resource path.
#pragma once

#include "engine/scene/scene_object.h"
#include "engine/storage/resources.h"

class Template : public Resource {
 public:
  // Fills a new root, which is inactive until this returns.
  using Build = std::function<void(SceneObject& root)>;
  explicit Template(Build build) : build(std::move(build)) {}
  Build build;

  static std::shared_ptr<Template> Register(const std::string& path, Build build);
  static SceneObject* UnderConstruction();  // the root that is being built, or null
};

// Creates a copy. It is active when this returns, unless the template deactivates it or its parent is
// inactive. `beforeWaking` is called with the finished copy before any of its hooks run, for example to set
// network IDs.
using BeforeWaking = std::function<void(SceneObject& copy)>;
SceneObject& Instantiate(const Template& what, SceneObject* parent = nullptr,
                         const BeforeWaking& beforeWaking = {});
SceneObject& Instantiate(const Template& what, Vec3 position, Quat rotation, SceneObject* parent = nullptr,
                         const BeforeWaking& beforeWaking = {});

const Template& TemplateAt(const std::string& path);  // throws if there is none

// Reads a reference to a child, or to a component on it, from the child's path below the template's root; "."
// is the root itself. If there is none, logs an error and leaves the field empty.
template <class T>
void from_json(const nlohmann::ordered_json& path, Ref<T>& field) {
  const auto text = path.get<std::string>();
  SceneObject* const root = Template::UnderConstruction();
  SceneObject* const child = !root || text == "." ? root : root->FindChild(text);
  if constexpr (std::same_as<T, SceneObject>) {
    field = child;
  } else {
    field = child ? child->Get<T>() : nullptr;
  }
  if (!field) Log::Error("The template has no " + TypeName<T>() + " at " + text);
}
