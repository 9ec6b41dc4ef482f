// Creates objects from templates by short names. Some of the templates are pooled.
#pragma once

#include "engine/pools/pool.h"
#include "game/framework/core/resource_loader.h"

class ResourceLoaderPooled : public ResourceLoader<Template> {
 public:
  explicit ResourceLoaderPooled(const std::string& poolName);

  void Add(const std::string& name, const std::string& path, bool pooled);
  SceneObject* Create(const std::string& name, Vec3 position, Quat rotation);  // null for an unknown name
  void Delete(SceneObject* instance, float time = 0);  // returns it to its pool, or destroys it
  void Clear();                                        // also destroys the pool

 private:
  std::string poolName_;
  std::set<std::string> _pooled;
};
