#include "engine/window/world/solids.h"

#include "engine/window/world/weather.h"

namespace {

// Flags that are added to the number of the skin, as the shader expects.
constexpr int kBlock = 64, kWater = 128, kNoShade = 256, kFigure = 512;

// Groups that a processor gets at once. The first portion is small, so that its other threads start early.
constexpr std::size_t kFirstPortion = 100, kPortion = 600;

// The renderer's own values override those of its material.
template <class T>
const T* Find(const OrderedMap<std::string, T>& own, const OrderedMap<std::string, T>& shared,
              std::string_view name) {
  const T* found = own.Find(name);
  return found ? found : shared.Find(name);
}

glm::mat4x3 PoseOf(const SceneObject& object) {
  glm::mat4x3 pose;
  pose[3] = object.ToWorld(Vec3(0));
  for (int axis = 0; axis < 3; ++axis) {
    Vec3 end{0};
    end[axis] = 1;
    pose[axis] = object.ToWorld(end) - pose[3];
  }
  return pose;
}

// All solids are closed, so their back faces are usually hidden. Leaving them out saves a processor a third
// of the time. A graphics card draws them, because they are visible through the holes in burning objects.
bool LeavesOutBacks() {
  return Gpu::IsProcessor();
}

bool IsClear(const Material* material, float opacity) {
  return opacity < 1 || (material && (material->shader == "Glass" || material->shader == "Water"));
}

}

Solids::Solids() {
  std::vector<std::uint16_t> corners;
  for (int first = 0; first < MeshTable::kCornersOfGroup; first += 4) {
    for (const int corner : {0, 1, 2, 0, 2, 3}) corners.push_back(static_cast<std::uint16_t>(first + corner));
  }
  corners_.Fill(corners);
}

void Solids::Begin() {
  cells_.clear();
  solids_.clear();
  groups_.clear();
  lamps_ = 0;
}

void Solids::AddLamp(const Light& lamp) {
  if (lamps_ == kMostLamps) return;
  cells_.emplace_back(lamp.Owner().Position(), std::max(lamp.range, 0.01f));
  cells_.emplace_back(LightOf(lamp.color) * lamp.intensity * 2.0f, 0);
  ++lamps_;
}

void Solids::Add(const Renderer& renderer) {
  const auto* skinned = dynamic_cast<const SkinnedRenderer*>(&renderer);
  const auto* plain = skinned ? nullptr : dynamic_cast<const MeshRenderer*>(&renderer);
  const Mesh* mesh = skinned ? skinned->SharedMesh().get() : plain ? plain->mesh.get() : nullptr;
  if (!mesh || mesh->Triangles().empty()) return;

  DrawnSolid solid;
  solid.bounds = renderer.WorldBounds();
  solid.layer = renderer.Owner().layer;
  solid.firstCell = static_cast<int>(cells_.size());
  solid.mesh = meshes_.PlaceOf(*mesh);
  solid.shown = renderer.castsShadows != Renderer::Shadows::Only;
  const auto& materials = renderer.SharedMaterials();
  const Material* material = materials.empty() ? nullptr : materials.front().get();
  const int flags = (mesh == Mesh::UnitBox().get() ? kBlock : 0) + (renderer.receivesShadows ? 0 : kNoShade) +
                    (skinned ? kFigure : 0);
  Describe(material, renderer.values, flags);
  solid.clear = IsClear(material, cells_[solid.firstCell].w);
  solid.painted = static_cast<int>(cells_[solid.firstCell + 2].w) % kBlock > 0;
  const bool isBurnt = cells_[solid.firstCell + 3].z > kBurnt;
  solid.castsShadow = renderer.castsShadows != Renderer::Shadows::Off && !solid.clear && !isBurnt;
  solid.still = solid.castsShadow && renderer.still;

  if (skinned && !mesh->Bones().empty()) {
    for (std::size_t bone = 0; bone < mesh->Bones().size(); ++bone) AddPose(PoseOf(skinned->BoneOf(bone)));
  } else {
    solid.pose = PoseOf(renderer.Owner());
    AddPose(*solid.pose);
    const bool isWhole = solid.shown && !solid.clear && cells_[solid.firstCell + 3].z == 0;  // not burning
    solid.hides = mesh == Mesh::UnitBox().get() && isWhole;
  }
  solids_.push_back(solid);
}

// Adds four cells, which the shader calls tint, first, second and nature.
void Solids::Describe(const Material* material, const MaterialValues& own, int flags) {
  static const MaterialValues none;
  const MaterialValues& shared = material ? *material : none;
  const auto color = [&](std::string_view name) {
    const Color* found = Find(own.Colors(), shared.Colors(), name);
    return found ? *found : Color::White;
  };
  const auto number = [&](std::string_view name) {
    const float* found = Find(own.Floats(), shared.Floats(), name);
    return found ? *found : 0.0f;
  };
  const Color tint = color("_Color");
  if (material && material->shader == "Water") flags += kWater;
  cells_.emplace_back(LightOf(tint), tint.a);
  cells_.emplace_back(LightOf(color("_SkinColor")), number("_Grain"));
  cells_.emplace_back(LightOf(color("_SkinColor2")), number("_Skin") + static_cast<float>(flags));
  cells_.emplace_back(number("_Smoothness"), number("_Metallic"), number("_Burn"), number("_Glow"));
}

void Solids::AddPose(const glm::mat4x3& pose) {
  for (int row = 0; row < 3; ++row)
    cells_.emplace_back(pose[0][row], pose[1][row], pose[2][row], pose[3][row]);
}

void Solids::Use() {
  meshes_.Use(0);
  objects_.buffer.Fill(cells_);
  objects_.Use(1);
}

void Solids::Pick(const DrawnSolid& solid, std::optional<Vec3> eye) {
  const bool leavesOut = eye && solid.pose && LeavesOutBacks();
  const Vec3 from = leavesOut ? glm::inverse(glm::mat3(*solid.pose)) * (*eye - (*solid.pose)[3]) : Vec3(0);
  for (int group = solid.mesh.first; group < solid.mesh.first + solid.mesh.count; ++group) {
    if (leavesOut && meshes_.FacesAway(group, from)) continue;
    groups_.push_back({static_cast<float>(group), static_cast<float>(solid.firstCell)});
  }
}

void Solids::DrawPicked() {
  if (groups_.empty()) return;
  groupBuffer_.Fill(groups_);
  if (LeavesOutBacks()) glEnable(GL_CULL_FACE);
  // A processor draws with other threads. They start with the first portion while this one prepares the next.
  for (std::size_t first = 0, count = 0; first < groups_.size(); first += count) {
    count = groups_.size() - first;
    if (Gpu::IsProcessor()) count = std::min(count, first > 0 ? kPortion : kFirstPortion);
    if (first > 0) glFlush();
    shape_.Read(groupBuffer_, sizeof(Group), {{0, 2}}, true, first);
    shape_.DrawTriangles(corners_, 3 * MeshTable::kTrianglesOfGroup, static_cast<int>(count));
  }
  glDisable(GL_CULL_FACE);
  groups_.clear();
}
