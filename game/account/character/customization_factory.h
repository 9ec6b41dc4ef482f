// Loads character templates, meshes and materials by path, each only once.
#pragma once

#include "engine/scene/template.h"

class Material;
class Mesh;

namespace CustomizationFactory {

std::shared_ptr<Resource> GetPrefab(const std::string& path);  // the next call looks for missing ones again
std::shared_ptr<Template> GetCharacter(const std::string& path);
std::shared_ptr<Mesh> GetMesh(const std::string& path);
std::shared_ptr<Material> GetMaterial(const std::string& path);
std::vector<std::shared_ptr<Mesh>> GetMeshes(const std::string& folder);  // remembers empty folders, too
void Clear();

}
