// An object that can be made again and again: a function that builds it, registered under a resource path.
#pragma once

#include "engine/scene/scene_object.h"
#include "engine/storage/resources.h"

class Template : public Resource {
 public:
  using Build = std::function<void(SceneObject& root)>;  // fills a fresh root, which sleeps until it returns
  explicit Template(Build build) : build(std::move(build)) {}
  Build build;

  static std::shared_ptr<Template> Register(const std::string& path, Build build);
  static SceneObject* UnderConstruction();  // the root that is being filled, or none
};

// The copy is awake when this returns, unless the template or its parent is hidden. `beforeWaking` gets the
// built copy while it sleeps: for network ids, owners and data.
using BeforeWaking = std::function<void(SceneObject& copy)>;
SceneObject& Instantiate(const Template& what, SceneObject* parent = nullptr,
                         const BeforeWaking& beforeWaking = {});
SceneObject& Instantiate(const Template& what, Vec3 position, Quat rotation, SceneObject* parent = nullptr,
                         const BeforeWaking& beforeWaking = {});

const Template& TemplateAt(const std::string& path);  // throws when there is none

// In a record a child, or a component on it, stands as its path below the template that is being built; "."
// is the template's root. One that leads nowhere is an error line; the field stays empty.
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
