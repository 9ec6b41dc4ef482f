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
};

// The copy is awake when this returns, unless the template or its parent is hidden. `beforeWaking` gets the
// built copy while it sleeps: for network ids, owners and data.
using BeforeWaking = std::function<void(SceneObject& copy)>;
SceneObject& Instantiate(const Template& what, SceneObject* parent = nullptr,
                         const BeforeWaking& beforeWaking = {});
SceneObject& Instantiate(const Template& what, Vec3 position, Quat rotation, SceneObject* parent = nullptr,
                         const BeforeWaking& beforeWaking = {});
