#include "engine/window/widgets/named_pictures.h"

#include "engine/base/json.h"
#include "engine/base/log.h"
#include "engine/scene/find.h"
#include "engine/scene/template.h"
#include "engine/storage/picture.h"
#include "engine/window/widgets/outline.h"
#include "engine/window/world/stage.h"

// content/pictures.json and the files in content/pictures/ describe each picture. It is either an outline
// (see outline.h):
//
//   "…/arrow": { "outline": [ … ], "size": 64 }
//
// or a portrait of a template:
//
//   "…/rifle": { "model": "Prefabs/Weapons/Preview/KS_Rifle_001" }
//
// which can also have these members:
//
//   "side": [70, 10]                      yaw and pitch of the view, in degrees
//   "size": [256, 256]                    pixels
//   "part": [0.6, 1]                      the visible share of its height, from the bottom
//   "ground": ["#24507a", "#101c30"]      background colours, from top to bottom
//   "frame": "#f0802b"                    colour of a border
//   "child": "chest"                      shows only this piece, or a list of pieces
//   "mesh": "Models/…"                    replaces the mesh of the last of these pieces
//   "material": "Materials/…"             and its material
//   "at", "turn", "scale"                 its pose; also possible for the models in "with"
//   "with": [ { "model": … } ]            further models

namespace {

constexpr int kOutlineSide = 96, kPortraitSide = 256;
constexpr float kFieldOfView = 14;  // degrees; a narrow view causes little distortion
constexpr float kMargin = 1.08f;
constexpr Vec2 kSide{35, 8};

const Json& Pictures() {
  static const Json pictures = DrawnPictures();
  return pictures;
}

// "#rrggbb"; anything else is transparent.
Vec4 ReadColor(const std::string& text) {
  if (!text.starts_with('#')) return Vec4(0);
  std::uint32_t value = 0;
  std::from_chars(text.data() + 1, text.data() + text.size(), value, 16);
  return Vec4(value >> 16 & 255, value >> 8 & 255, value & 255, 255) / 255.0f;
}

// Hides all pieces except the chosen ones. The last of these can get another mesh or material.
void Change(SceneObject& model, const Json& look) {
  const Json named = look.value("child", Json::array());
  const auto shown =
      named.is_array() ? named.get<std::vector<std::string>>() : std::vector{named.get<std::string>()};
  for (SceneObject* piece : model.Children()) {
    const bool wanted = shown.empty() || std::find(shown.begin(), shown.end(), piece->name) != shown.end();
    if (!wanted && piece->GetBelow<Renderer>(true)) piece->SetActive(false);
  }
  for (Renderer* renderer : model.GetAllBelow<Renderer>(true)) {
    if (!shown.empty() && renderer->Owner().name != shown.back()) continue;
    if (look.contains("material"))
      renderer->SetMaterial(Resources::Load<Material>(look["material"].get<std::string>()));
    auto* skinned = dynamic_cast<SkinnedRenderer*>(renderer);
    if (skinned && look.contains("mesh"))
      skinned->SetMesh(Resources::Load<Mesh>(look["mesh"].get<std::string>()));
  }
}

// Contains the models while their picture is drawn. They are inactive, so that none of their components run.
struct Studio {
  Studio() { object.SetActive(false); }
  ~Studio() { Destroy(&object); }
  SceneObject& object = Create("Studio");
};

void Place(SceneObject& studio, const Json& look) {
  const auto path = look.at("model").get<std::string>();
  const auto found = Resources::Load<Template>(path);
  if (!found) return Log::Error("There is no model for a picture: " + path);
  SceneObject& model = Instantiate(*found, &studio);
  model.SetLocalPose(look.value("at", Vec3(0)), Euler(look.value("turn", Vec3(0))));
  model.SetLocalScale(Vec3(look.value("scale", 1.0f)));
  Change(model, look);
}

// How far the models extend, as seen from an eye.
struct Extent {
  Vec3 min{kInfinity}, max{-kInfinity};  // along the eye's right, up and forward axes
  void Add(const Renderer& renderer, const Eye& eye) {
    const auto* skinned = dynamic_cast<const SkinnedRenderer*>(&renderer);
    const auto* plain = dynamic_cast<const MeshRenderer*>(&renderer);
    const Mesh* mesh = skinned ? skinned->SharedMesh().get() : plain ? plain->mesh.get() : nullptr;
    if (!mesh) return;
    for (std::size_t i = 0; i < mesh->Vertices().size(); ++i) {
      const bool hangs = skinned && !mesh->VertexBones().empty();
      const SceneObject& bone = hangs ? skinned->BoneOf(mesh->VertexBones()[i]) : renderer.Owner();
      const Vec3 at = bone.ToWorld(mesh->Vertices()[i]);
      const Vec3 seen{glm::dot(at, eye.right), glm::dot(at, eye.up), glm::dot(at, eye.forward)};
      min = glm::min(min, seen), max = glm::max(max, seen);
    }
  }
};

Eye Aim(const std::vector<const Renderer*>& models, const Json& look, float aspect) {
  const Vec2 side = look.value("side", kSide);
  const Quat turn = Euler(side.y, 180 + side.x, 0);
  const Eye from = Eye::At(Vec3(0), turn, kFieldOfView, aspect, 0.1f, 1);
  Extent extent;
  for (const Renderer* model : models) extent.Add(*model, from);
  if (extent.min.x > extent.max.x) return from;
  const Vec2 part = look.value("part", Vec2(0, 1));
  const float height = extent.max.y - extent.min.y;
  extent.max.y = extent.min.y + height * part.y;
  extent.min.y += height * part.x;
  Vec3 middle = (extent.min + extent.max) / 2.0f;
  const Vec3 reach = (extent.max - extent.min) / 2.0f;
  const bool whole = part == Vec2(0, 1);
  if (!whole) middle.x = 0;  // a character stands on its origin, no matter how far its arms extend
  const float needed = std::max(reach.y, whole ? reach.x / aspect : 0.0f) * (whole ? kMargin : 1);
  const float away = needed / std::tan(kFieldOfView * kPi / 360) + reach.z;
  const Vec3 place = from.right * middle.x + from.up * middle.y + from.forward * (middle.z - away);
  return Eye::At(place, turn, kFieldOfView, aspect, std::max(away - reach.z - 1, 0.05f), away + reach.z + 1);
}

PortraitGround GroundOf(const Json& look) {
  const auto ground = look.value("ground", std::vector<std::string>(2));
  return {ReadColor(ground.at(0)), ReadColor(ground.at(1)), ReadColor(look.value("frame", std::string()))};
}

std::optional<AtlasPlace> DrawPortrait(Atlas& atlas, const Json& look) {
  const Vec2 size = look.value("size", Vec2(kPortraitSide));
  const auto place = atlas.Reserve(static_cast<int>(size.x), static_cast<int>(size.y));
  if (!place) return {};
  const Studio studio;
  Place(studio.object, look);
  const Json others = look.value("with", Json::array());
  for (const Json& other : others) Place(studio.object, other);

  Stage& stage = WorldStage();
  stage.Clear();
  for (SceneObject* model : studio.object.Children()) stage.Add(*model);
  stage.PaintInto(atlas, *place, Aim(stage.Models(), look, size.x / size.y), GroundOf(look));
  return place;
}

std::optional<AtlasPlace> DrawShapes(Atlas& atlas, const Json& look) {
  const int side = look.value("size", kOutlineSide);
  const auto place = atlas.Reserve(side, side);
  if (place) atlas.Fill(*place, DrawOutline(look.at("outline"), side).Pixels().data());
  return place;
}

}

std::optional<AtlasPlace> PictureByName(Atlas& atlas, const std::string& path) {
  const auto look = Pictures().find(path);
  if (look == Pictures().end()) return {};
  try {
    if (look->contains("outline")) return DrawShapes(atlas, *look);
    if (look->contains("model")) return DrawPortrait(atlas, *look);
  } catch (const std::exception& fault) {
    Log::Error("The picture " + path + ": " + fault.what());
  }
  return {};
}
