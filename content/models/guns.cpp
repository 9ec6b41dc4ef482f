/*
 * Turns the gun records of the model book into objects with renderers, and registers a slowly
 * turning preview for each gun. BuildGun attaches one set of pieces, or two for a pair, and both
 * sets take their meshes from the cache in MeshesOf, which PaintedShare also reads. A gun's name
 * is the key to its record, its meshes and its material alike.
 */
#include "content/models/guns.h"

#include "content/models/model_book.h"
#include "engine/picture/renderers.h"
#include "engine/scene/template.h"
#include "game/menu/equipment/gun_preview.h"

namespace {

constexpr float kBetweenTwo = 0.16f;  // metres between the guns of a pair, when shown without hands
constexpr float kShownFrom = 62;      // degrees; almost from the side
constexpr float kSpin = 24;           // degrees per second

struct GunMeshes {
  std::map<std::string, std::shared_ptr<Mesh>> parts;
};

// Returns the meshes of a gun. All copies of the gun share them.
const GunMeshes& MeshesOf(const std::string& gun) {
  // A std::map doesn't move its elements, so the references returned here stay valid while other
  // guns are added.
  static std::map<std::string, GunMeshes> made;
  if (const auto found = made.find(gun); found != made.end()) return found->second;
  const ModelBook& book = ModelBook::Shared();
  const Json& record = book.At("guns", gun);
  Json colors = book.At("palettes", record.at("palette"));
  // The palette was copied, so the gun's own colours replace those of the same name for this gun
  // only.
  colors.update(record.value("colours", Json::object()));
  GunMeshes meshes;
  for (const char* part : {"body", "breechblock", "magazine"})
    meshes.parts[part] = book.Build(record.value(part, Json::array()), colors);
  return made[gun] = std::move(meshes);
}

void AddPieces(SceneObject& gun, const std::string& name) {
  const Json& record = ModelBook::Shared().At("guns", name);
  const auto material = Resources::Load<Material>("Materials/Weapons/Plain/m_" + name);
  for (const auto& [part, mesh] : MeshesOf(name).parts) {
    auto& renderer = gun.AddChild(part).Add<MeshRenderer>();
    renderer.mesh = mesh;
    renderer.SetMaterial(material);
  }
  gun.AddChild("muzzle").SetLocalPosition(record.value("muzzle", Vec3(0)));
}

}

void BuildGun(SceneObject& root, const std::string& gun) {
  if (!ModelBook::Shared().At("guns", gun).value("two", false)) return AddPieces(root, gun);
  for (const char* side : {"_R", "_L"}) AddPieces(root.AddChild(gun + side), gun);
}

float PaintedShare(const std::string& gun) {
  float all = 0, painted = 0;
  for (const auto& [part, mesh] : MeshesOf(gun).parts) {
    const auto& corners = mesh->Triangles();
    for (std::size_t i = 0; i + 2 < corners.size(); i += 3) {
      const Vec3 &a = mesh->Vertices()[corners[i]], &b = mesh->Vertices()[corners[i + 1]],
                 &c = mesh->Vertices()[corners[i + 2]];
      // The length of the cross product is twice the triangle's area, but the factor cancels out
      // in the share.
      const float area = Length(glm::cross(b - a, c - a));
      all += area;
      // One corner is enough, because MeshMaker gives all vertices of a solid the same colour.
      if (mesh->Colors()[corners[i]].a == Palette::kPainted) painted += area;
    }
  }
  return all > 0 ? painted / all : 0;
}

void RegisterGuns() {
  for (const auto& [name, record] : ModelBook::Shared().All("guns").items()) {
    Template::Register("Prefabs/Weapons/Preview/" + name, [name](SceneObject& root) {
      BuildGun(root, name);
      for (SceneObject* piece : root.Children()) {
        // The guns of a pair get 1 and -1 and move 0.16 / 2 = 0.08 m each way; the pieces of a
        // single gun have neither ending and stay in place.
        const float side = piece->name.ends_with("_R") ? 1.0f : piece->name.ends_with("_L") ? -1.0f : 0.0f;
        piece->SetLocalPosition(piece->LocalPosition() + kRight * side * kBetweenTwo / 2.0f);
      }
      root.SetLocalEulerAngles({0, kShownFrom, 0});
      root.Add<GunPreview>().rotationVelocity = {0, kSpin, 0};
    });
  }
}
