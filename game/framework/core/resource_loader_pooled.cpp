/*
 * Adds pooling to the loader. Add marks names as pooled, Create takes their templates from the
 * pool and instantiates the others, and Delete asks the pool whether an instance is its own. The
 * constructor creates the pool that Clear destroys.
 */
#include "game/framework/core/resource_loader_pooled.h"

#include "engine/scene/find.h"

ResourceLoaderPooled::ResourceLoaderPooled(const std::string& poolName) : poolName_(poolName) {
  Pools::Create(poolName);
}

void ResourceLoaderPooled::Add(const std::string& name, const std::string& path, bool pooled) {
  // Throws for a duplicate before the name can be marked as pooled.
  ResourceLoader::Add(name, path);
  if (pooled) _pooled.insert(name);
}

SceneObject* ResourceLoaderPooled::Create(const std::string& name, Vec3 position, Quat rotation) {
  const auto what = GetObjectByName(name);
  if (!what) return nullptr;
  Pool* pool = _pooled.contains(name) ? Pools::Find(poolName_) : nullptr;
  return pool ? &pool->Take(*what, position, rotation) : &Instantiate(*what, position, rotation);
}

void ResourceLoaderPooled::Delete(SceneObject* instance, float time) {
  if (!instance) return;
  time = std::max(time, 0.0f);
  Pool* pool = Pools::Find(poolName_);
  // An instance for which this pool knows no template was made without it, so it is destroyed
  // instead.
  if (pool && pool->TemplateOf(*instance)) {
    pool->Return(*instance, time);
  } else {
    Destroy(instance, time);
  }
}

void ResourceLoaderPooled::Clear() {
  Pools::Destroy(poolName_);
  _pooled.clear();
  ResourceLoader::Clear();
}
