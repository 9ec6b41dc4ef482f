// Adds simple solid shapes to meshes.
#include "engine/picture/mesh.h"

namespace {

constexpr int kSides = 12;      // of round shapes
constexpr int kRingsOfCap = 5;  // from the pole to the widest ring, including both
constexpr int kFlatSides = 6;   // prisms with more sides look round
constexpr int kMostSides = 64;

// An upright prism around the origin.
struct Prism {
  Vec3 size;
  int sides;
  Vec2 top;  // width of the upper end, relative to the lower one

  // `place` is the position around the prism, counted in sides.
  Vec3 Corner(float place, bool upper) const {
    // With four sides, the prism fills its size like a box. Otherwise, its corners touch it.
    const float reach = sides == 4 ? std::sqrt(0.5f) : 0.5f;
    const float around = 2 * kPi * (place + 0.5f) / static_cast<float>(sides);
    const Vec2 narrow = (upper ? top : Vec2(1)) * reach;
    return Vec3(std::cos(around) * narrow.x, upper ? 0.5f : -0.5f, std::sin(around) * narrow.y) * size;
  }
  Vec3 Normal(float from, float to) const {
    const Vec3 low = Corner(from, false), high = Corner(from, true);
    const Vec3 nextLow = Corner(to, false), nextHigh = Corner(to, true);
    return Normalize(glm::cross(high + nextHigh - low - nextLow, nextLow + nextHigh - low - high));
  }
  Vec3 RoundNormal(float place) const { return Normal(place - 0.01f, place + 0.01f); }
};

}

// A shape that will be added to the mesh. It is already moved and turned, and all its faces point outwards.
struct Mesh::Part {
  Vec3 centre;
  Quat turn;
  std::vector<Vec3> points{}, normals{};
  std::vector<std::uint32_t> triangles{};

  std::uint32_t Count() const { return static_cast<std::uint32_t>(points.size()); }
  void AddPoint(Vec3 point, Vec3 normal) {
    points.push_back(centre + turn * point);
    normals.push_back(turn * normal);
  }
  void AddTriangle(std::uint32_t a, std::uint32_t b, std::uint32_t c) {
    const Vec3 face = glm::cross(points[b] - points[a], points[c] - points[a]);
    if (glm::dot(face, normals[a] + normals[b] + normals[c]) < 0) std::swap(b, c);
    triangles.insert(triangles.end(), {a, b, c});
  }
  void AddFace(std::uint32_t first) {  // its corners are all points from `first` on
    for (std::uint32_t corner = first + 2; corner < Count(); ++corner) AddTriangle(first, corner - 1, corner);
  }
};

void Mesh::AddBox(Vec3 centre, Vec3 size, Quat turn, std::string_view bone) {
  Part part{centre, turn};
  for (int side = 0; side < 6; ++side) {  // each side has its own corners, so that the edges are sharp
    Vec3 normal{0}, across{0}, along{0};
    normal[side / 2] = side % 2 ? -1.0f : 1.0f;
    across[(side / 2 + 1) % 3] = along[(side / 2 + 2) % 3] = 1;
    const std::uint32_t first = part.Count();
    for (const Vec2 corner : {Vec2(-1, -1), Vec2(1, -1), Vec2(1, 1), Vec2(-1, 1)})
      part.AddPoint((normal + across * corner.x + along * corner.y) * size / 2.0f, normal);
    part.AddFace(first);
  }
  AddPart(part, bone);
}

void Mesh::AddSphere(Vec3 centre, float radius, std::string_view bone) {
  AddCapsule(centre, radius, 2 * radius, kNoTurn, bone);
}

// Two half spheres, connected by the straight part.
void Mesh::AddCapsule(Vec3 centre, float radius, float height, Quat turn, std::string_view bone) {
  const float straight = std::max(0.0f, height / 2 - radius);
  Part part{centre, turn};
  for (int ring = 0; ring < 2 * kRingsOfCap; ++ring) {
    const bool upper = ring < kRingsOfCap;
    const float fall = kPi / 2 * static_cast<float>(upper ? ring : ring - 1) / (kRingsOfCap - 1);
    for (int side = 0; side < kSides; ++side) {
      const float around = 2 * kPi * static_cast<float>(side) / kSides;
      const Vec3 normal{std::sin(fall) * std::cos(around), std::cos(fall), std::sin(fall) * std::sin(around)};
      part.AddPoint(normal * radius + kUp * (upper ? straight : -straight), normal);
    }
  }
  for (std::uint32_t here = kSides; here < part.Count(); ++here) {
    const std::uint32_t next = here % kSides == kSides - 1 ? here + 1 - kSides : here + 1;
    part.AddTriangle(here, next, here - kSides);
    part.AddTriangle(next, next - kSides, here - kSides);
  }
  AddPart(part, bone);
}

void Mesh::AddPrism(Vec3 centre, Vec3 size, int sides, Vec2 top, Quat turn, std::string_view bone) {
  const Prism prism{size, std::clamp(sides, 3, kMostSides), top};
  const bool round = prism.sides > kFlatSides;
  Part part{centre, turn};
  for (int side = 0; side < prism.sides; ++side) {
    const auto from = static_cast<float>(side), to = from + 1;
    const Vec3 flat = prism.Normal(from, to);
    const std::uint32_t first = part.Count();
    for (const auto& [place, upper] :
         {std::pair(from, false), std::pair(to, false), std::pair(to, true), std::pair(from, true)})
      part.AddPoint(prism.Corner(place, upper), round ? prism.RoundNormal(place) : flat);
    part.AddFace(first);
  }
  for (const bool upper : {false, true}) {
    if (upper && top == Vec2(0)) continue;
    const std::uint32_t first = part.Count();
    for (int side = 0; side < prism.sides; ++side)
      part.AddPoint(prism.Corner(static_cast<float>(side), upper), upper ? kUp : -kUp);
    part.AddFace(first);
  }
  AddPart(part, bone);
}

void Mesh::AddPart(const Part& part, std::string_view bone) {
  if (!bone.empty() && bones_.empty() && !vertices_.empty())
    vertexBones_.assign(vertices_.size(), IndexOf(""));
  const auto first = static_cast<std::uint32_t>(vertices_.size());
  for (const std::uint32_t corner : part.triangles) triangles_.push_back(first + corner);
  vertices_.insert(vertices_.end(), part.points.begin(), part.points.end());
  normals_.insert(normals_.end(), part.normals.begin(), part.normals.end());
  colors_.resize(vertices_.size());
  if (!bone.empty() || !bones_.empty()) vertexBones_.resize(vertices_.size(), IndexOf(bone));
  Measure();
}
