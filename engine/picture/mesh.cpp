#include "engine/picture/mesh.h"

#include "engine/base/log.h"

namespace {

constexpr int kSides = 12;      // of a round shape
constexpr int kFlatSides = 6;   // a prism with more sides looks round
constexpr int kRingsOfCap = 5;  // from the pole to the widest ring, both included

std::uint64_t NextVersion() {
  static std::uint64_t last = 0;
  return ++last;
}

}

void Mesh::SetColors(std::vector<Color32> colors) {
  if (colors.size() != vertices_.size())
    return Log::Warning("A mesh has one colour for each vertex: " + Path());
  colors_ = std::move(colors);
  version_ = NextVersion();
}

std::shared_ptr<Mesh> Mesh::Copy() const {
  auto copy = std::make_shared<Mesh>(*this);
  copy->version_ = NextVersion();
  return copy;
}

void Mesh::AddBox(Vec3 centre, Vec3 size, Quat turn, std::string_view bone) {
  std::vector<Vec3> points, normals;
  std::vector<std::uint32_t> triangles;
  for (int side = 0; side < 6; ++side) {  // each side has corners of its own, for sharp edges
    Vec3 normal{0}, across{0}, along{0};
    normal[side / 2] = side % 2 ? -1.0f : 1.0f;
    across[(side / 2 + 1) % 3] = along[(side / 2 + 2) % 3] = 1;
    const auto first = static_cast<std::uint32_t>(points.size());
    for (const Vec2 corner : {Vec2(-1, -1), Vec2(1, -1), Vec2(1, 1), Vec2(-1, 1)}) {
      points.push_back(centre + turn * ((normal + across * corner.x + along * corner.y) * size / 2.0f));
      normals.push_back(turn * normal);
    }
    for (const std::uint32_t corner : {0, 1, 2, 0, 2, 3}) triangles.push_back(first + corner);
  }
  AddPart(points, normals, std::move(triangles), bone);
}

void Mesh::AddSphere(Vec3 centre, float radius, std::string_view bone) {
  AddCapsule(centre, radius, 2 * radius, kNoTurn, bone);
}

// Two half spheres, whose widest rings the straight part joins.
void Mesh::AddCapsule(Vec3 centre, float radius, float height, Quat turn, std::string_view bone) {
  const float straight = std::max(0.0f, height / 2 - radius);
  std::vector<Vec3> points, normals;
  std::vector<std::uint32_t> triangles;
  for (int ring = 0; ring < 2 * kRingsOfCap; ++ring) {
    const bool upper = ring < kRingsOfCap;
    const float fall = kPi / 2 * static_cast<float>(upper ? ring : ring - 1) / (kRingsOfCap - 1);
    for (int side = 0; side < kSides; ++side) {
      const float around = 2 * kPi * static_cast<float>(side) / kSides;
      const Vec3 normal{std::sin(fall) * std::cos(around), std::cos(fall), std::sin(fall) * std::sin(around)};
      points.push_back(centre + turn * (normal * radius + kUp * (upper ? straight : -straight)));
      normals.push_back(turn * normal);
      if (ring == 0) continue;
      const auto here = static_cast<std::uint32_t>(ring * kSides + side);
      const auto next = static_cast<std::uint32_t>(ring * kSides + (side + 1) % kSides);
      for (const std::uint32_t corner : {here, next, here - kSides, next, next - kSides, here - kSides}) {
        triangles.push_back(corner);
      }
    }
  }
  AddPart(points, normals, std::move(triangles), bone);
}

void Mesh::AddPrism(Vec3 centre, Vec3 size, int sides, Vec2 top, Quat turn, std::string_view bone) {
  sides = std::clamp(sides, 3, 64);
  std::vector<Vec3> points, normals;
  std::vector<std::uint32_t> triangles;
  // Four sides fill the size as a box does, more touch it with their corners.
  const float reach = sides == 4 ? std::sqrt(0.5f) : 0.5f;
  const auto corner = [&](float place, bool upper) {
    const float around = 2 * kPi * (place + 0.5f) / static_cast<float>(sides);
    const Vec2 narrow = upper ? top : Vec2(1);
    return Vec3(std::cos(around) * reach * narrow.x, upper ? 0.5f : -0.5f,
                std::sin(around) * reach * narrow.y) *
           size;
  };
  const auto normalAt = [&](float place) {
    const float step = 0.01f;
    const Vec3 across = corner(place + step, false) + corner(place + step, true) -
                        corner(place - step, false) - corner(place - step, true);
    const Vec3 up = corner(place, true) - corner(place, false);
    return Normalize(glm::cross(up, across));
  };
  const auto add = [&](Vec3 point, Vec3 normal) {
    points.push_back(centre + turn * point);
    normals.push_back(turn * normal);
  };
  for (int side = 0; side < sides; ++side) {
    const auto from = static_cast<float>(side), to = from + 1;
    const auto first = static_cast<std::uint32_t>(points.size());
    const Vec3 across = corner(to, false) + corner(to, true) - corner(from, false) - corner(from, true);
    const Vec3 up = corner(from, true) + corner(to, true) - corner(from, false) - corner(to, false);
    const Vec3 flat = Normalize(glm::cross(up, across));
    const bool round = sides > kFlatSides;
    add(corner(from, false), round ? normalAt(from) : flat);
    add(corner(to, false), round ? normalAt(to) : flat);
    add(corner(to, true), round ? normalAt(to) : flat);
    add(corner(from, true), round ? normalAt(from) : flat);
    for (const std::uint32_t place : {0, 1, 2, 0, 2, 3}) triangles.push_back(first + place);
  }
  for (const bool upper : {false, true}) {
    if (upper && top == Vec2(0)) continue;
    const auto first = static_cast<std::uint32_t>(points.size());
    for (int side = 0; side < sides; ++side) add(corner(static_cast<float>(side), upper), upper ? kUp : -kUp);
    for (int side = 2; side < sides; ++side) {
      for (const int place : {0, side - 1, side})
        triangles.push_back(first + static_cast<std::uint32_t>(place));
    }
  }
  AddPart(points, normals, std::move(triangles), bone);
}

void Mesh::AddPart(const std::vector<Vec3>& points, const std::vector<Vec3>& normals,
                   std::vector<std::uint32_t> triangles, std::string_view bone) {
  for (std::size_t i = 0; i + 2 < triangles.size(); i += 3) {  // turn each one's face outwards
    const std::uint32_t a = triangles[i], b = triangles[i + 1], c = triangles[i + 2];
    const Vec3 face = glm::cross(points[b] - points[a], points[c] - points[a]);
    if (glm::dot(face, normals[a] + normals[b] + normals[c]) < 0)
      std::swap(triangles[i + 1], triangles[i + 2]);
  }
  if (!bone.empty() && bones_.empty() && !vertices_.empty())
    vertexBones_.assign(vertices_.size(), PlaceOf(""));
  const auto first = static_cast<std::uint32_t>(vertices_.size());
  for (const std::uint32_t corner : triangles) triangles_.push_back(first + corner);
  vertices_.insert(vertices_.end(), points.begin(), points.end());
  normals_.insert(normals_.end(), normals.begin(), normals.end());
  colors_.resize(vertices_.size());
  if (!bone.empty() || !bones_.empty()) vertexBones_.resize(vertices_.size(), PlaceOf(bone));
  Measure();
}

std::uint8_t Mesh::PlaceOf(std::string_view bone) {
  const auto found = std::find(bones_.begin(), bones_.end(), bone);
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
