// Templates by short names, some of them pooled.
#pragma once

#include "engine/pools/pool.h"
#include "game/framework/core/resource_loader.h"

class ResourceLoaderPooled : public ResourceLoader<Template> {
 public:
  explicit ResourceLoaderPooled(const std::string& poolName);

  void Add(const std::string& name, const std::string& path, bool pooled);
  SceneObject* Create(const std::string& name, Vec3 position, Quat rotation);  // none for an unknown name
  void Delete(SceneObject* instance, float time = 0);  // back to the pool, or destroyed
  void Clear();                                        // the pool goes, too

 private:
  std::string poolName_;
  std::set<std::string> _pooled;
};
