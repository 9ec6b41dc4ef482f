/*
 * Builds meshes from shapes and keeps the values that depend on their vertices. FromJson appends
 * one part after another, and each added shape ends in Measure, which recalculates the extent and
 * the bone reach and takes a new version. MeshRenderer compares versions to decide whether its
 * cached bounds still hold, so code that changes vertices must call Measure afterwards.
 */
#include "engine/picture/mesh.h"

#include "engine/base/log.h"

namespace {

// One counter serves all meshes, so exchanging one mesh for another also changes the number that a
// renderer sees.
std::uint64_t NextVersion() {
  static std::uint64_t last = 0;
  return ++last;
}

}

std::array<Vec3, 8> Bounds::Corners() const {
  std::array<Vec3, 8> corners;
  // The three bits of i choose the signs: 5 is binary 101, which gives +x, -y, +z.
  for (std::size_t i = 0; i < corners.size(); ++i)
    corners[i] = centre + Vec3(i & 1 ? 1 : -1, i & 2 ? 1 : -1, i & 4 ? 1 : -1) * reach;
  return corners;
}

void Mesh::SetColors(std::vector<Color32> colors) {
  if (colors.size() != vertices_.size())
    return Log::Warning("A mesh needs exactly one colour for each vertex: " + Path());
  colors_ = std::move(colors);
  version_ = NextVersion();
}

std::shared_ptr<Mesh> Mesh::Copy() const {
  auto copy = std::make_shared<Mesh>(*this);
  // The copied object brings the old version along, which would make the two look the same after
  // later changes.
  copy->version_ = NextVersion();
  return copy;
}

std::uint8_t Mesh::IndexOf(std::string_view bone) {
  const auto found = std::find(bones_.begin(), bones_.end(), bone);
  // Once all 256 places are taken, an unknown name gets index 255 and so shares the last bone.
  if (found == bones_.end() && bones_.size() < kMostBones)
    return bones_.emplace_back(bone), bones_.size() - 1;
  return static_cast<std::uint8_t>(std::min<std::ptrdiff_t>(found - bones_.begin(), kMostBones - 1));
}

void Mesh::Measure() {
  version_ = NextVersion();
  extent_ = {}, boneReach_ = 0;
  if (vertices_.empty()) return;
  Vec3 min = vertices_.front(), max = min;
  for (const Vec3 vertex : vertices_) {
    min = glm::min(min, vertex), max = glm::max(max, vertex);
    // Vertices are in their bone's space, so their length is the distance to the bone.
    boneReach_ = std::max(boneReach_, Length(vertex));
  }
  extent_ = Bounds::Between(min, max);
}

std::shared_ptr<Mesh> Mesh::UnitBox() {
  static const std::shared_ptr<Mesh> box = [] {
    auto made = std::make_shared<Mesh>();
    made->SetPath("UnitBox");
    made->AddBox(Vec3(0), Vec3(1));
    return made;
  }();
  return box;
}

std::shared_ptr<Mesh> Mesh::FromJson(const Json& file, const std::string&) {
  auto mesh = std::make_shared<Mesh>();
  for (const Json& part : file.at("parts")) {
    const Vec3 at = part.value("at", Vec3(0));
    const Quat turn = Euler(part.value("turn", Vec3(0)));
    const auto bone = part.value("bone", std::string());
    if (part.contains("box")) {
      mesh->AddBox(at, part.at("box").get<Vec3>(), turn, bone);
    } else if (part.contains("sphere")) {
      mesh->AddSphere(at, part.at("sphere").get<float>(), bone);
    } else {
      const Json& capsule = part.at("capsule");
      mesh->AddCapsule(at, capsule.at(0).get<float>(), capsule.at(1).get<float>(), turn, bone);
    }
  }
  return mesh;
}
