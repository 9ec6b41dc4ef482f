/*
 * Registers the loaders for materials, fonts and meshes, and has culling run in its phase of the
 * frame. StartPicture sets up all of it. Material records are read at once, but a material is only
 * made from its record when the loader is called with its path.
 */
#include "engine/picture/picture.h"

#include "engine/picture/culling.h"
#include "engine/picture/text_mesh.h"
#include "engine/scene/frame.h"
#include "engine/storage/files.h"
#include "engine/storage/json_kind.h"

namespace {

struct MaterialRecord {
  std::string shader = Material().shader;
  OrderedMap<std::string, Color> colors;
  OrderedMap<std::string, float> floats;
  OrderedMap<std::string, std::string> textures;  // their resource paths
  FIELDS(MaterialRecord, shader, colors, floats, textures)
};

std::shared_ptr<Material> MakeMaterial(const MaterialRecord& record) {
  auto material = std::make_shared<Material>();
  material->shader = record.shader;
  for (const auto& [name, color] : record.colors) material->SetColor(name, color);
  for (const auto& [name, value] : record.floats) material->SetFloat(name, value);
  // Making a material also loads its textures, which is why this doesn't happen while the records
  // are read.
  for (const auto& [name, path] : record.textures) material->SetTexture(name, Resources::Load<Texture>(path));
  return material;
}

void AddMaterials() {
  using Records = OrderedMap<std::string, MaterialRecord>;
  // If the records can't be read, the list is empty and the loader returns null for every path.
  const Records records = Resources::ReadFile<Records>("materials").value_or(Records());
  for (const auto& [path, record] : records) Resources::Announce(path);
  // The loader outlives this function, so it holds its own copy of the records.
  Resources::AddKind<Material>([records](const std::string& path) {
    const MaterialRecord* record = records.Find(path);
    return record ? MakeMaterial(*record) : nullptr;
  });
}

// The path has no extension. A font file must exist in the content folder, but its contents aren't
// read here.
std::shared_ptr<Font> LoadFont(const std::string& path) {
  const auto has = [&](const char* extension) {
    return Files::Exists(Files::ContentFolder() / (path + extension));
  };
  if (!has(".ttf") && !has(".otf")) return nullptr;
  auto font = std::make_shared<Font>();
  font->material = std::make_shared<Material>();
  font->material->shader = "Text";
  font->material->SetPath(path);
  return font;
}

}

void StartPicture() {
  AddMaterials();
  Resources::AddKind<Font>(LoadFont);
  Resources::AddJsonKind<Mesh>({"parts"}, Mesh::FromJson);
  Frame::At(Phase::Culling, Sight::Look);
}
