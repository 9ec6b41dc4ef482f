/*
 * Keeps loaded resources in two caches, one by path and one by folder. Callers share the cached
 * objects, so whoever wants to change one must copy it first.
 */
#include "game/account/character/customization_factory.h"

#include "engine/picture/material.h"
#include "engine/picture/mesh.h"

namespace {

std::unordered_map<std::string, std::shared_ptr<Resource>> loadedPrefabs;
std::unordered_map<std::string, std::vector<std::shared_ptr<Mesh>>> loadedMeshGroups;

}

std::shared_ptr<Resource> CustomizationFactory::GetPrefab(const std::string& path) {
  if (const auto found = loadedPrefabs.find(path); found != loadedPrefabs.end()) return found->second;
  auto prefab = Resources::LoadAny(path);
  // Only successful loads are kept, so a missing path is tried again.
  if (prefab) loadedPrefabs[path] = prefab;
  return prefab;
}

std::shared_ptr<Template> CustomizationFactory::GetCharacter(const std::string& path) {
  // Null if the path is missing or holds another kind of resource; the same goes for the two
  // getters below.
  return std::dynamic_pointer_cast<Template>(GetPrefab(path));
}
std::shared_ptr<Mesh> CustomizationFactory::GetMesh(const std::string& path) {
  return std::dynamic_pointer_cast<Mesh>(GetPrefab(path));
}
std::shared_ptr<Material> CustomizationFactory::GetMaterial(const std::string& path) {
  return std::dynamic_pointer_cast<Material>(GetPrefab(path));
}

std::vector<std::shared_ptr<Mesh>> CustomizationFactory::GetMeshes(const std::string& folder) {
  const auto found = loadedMeshGroups.find(folder);
  if (found != loadedMeshGroups.end()) return found->second;
  return loadedMeshGroups[folder] = Resources::LoadAll<Mesh>(folder);
}

void CustomizationFactory::Clear() {
  // Drops only the cache's references; objects still in use elsewhere live on.
  loadedPrefabs.clear();
  loadedMeshGroups.clear();
}
