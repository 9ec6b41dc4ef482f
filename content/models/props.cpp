#include "content/models/props.h"

#include "content/models/model_book.h"
#include "engine/physics/colliders.h"
#include "engine/picture/renderers.h"
#include "engine/scene/template.h"

namespace {

void BuildProp(SceneObject& root, const std::string& name) {
  static std::map<std::string, std::shared_ptr<Mesh>> meshes;
  const Json& record = *ModelBook::Shared().Find("props", name);
  auto& mesh = meshes[name];
  if (!mesh) mesh = ModelBook::Shared().Build(record.at("parts"), record.value("colours", Json::object()));

  auto& renderer = root.Add<MeshRenderer>();
  renderer.mesh = mesh;
  auto material = std::make_shared<Material>();
  material->SetPath("Props/m_" + name);
  const Json values = record.value("material", Json::object());
  for (const auto& [value, amount] : values.items()) material->SetFloat(value, amount.get<float>());
  renderer.SetMaterial(std::move(material));

  root.tag = record.value("tag", std::string());
  if (!record.value("solid", true)) return;
  auto& box = root.Add<BoxCollider>();
  box.centre = mesh->Extent().centre;
  box.size = mesh->Extent().reach * 2.0f;
}

}

void RegisterProps() {
  for (const auto& [name, record] : ModelBook::Shared().All("props").items())
    Template::Register("Props/" + name, [name](SceneObject& root) { BuildProp(root, name); });
}
