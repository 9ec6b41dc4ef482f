// Triangles, and how they hang on bones.
#pragma once

#include "engine/base/json.h"
#include "engine/storage/resources.h"

struct Color32 {
  std::uint8_t r = 255, g = 255, b = 255, a = 255;
  bool operator==(const Color32&) const = default;
};

struct Bounds {
  Vec3 centre{0}, reach{0};  // the reach is half the size

  Vec3 Min() const { return centre - reach; }
  Vec3 Max() const { return centre + reach; }
  static Bounds Between(Vec3 min, Vec3 max) { return {(min + max) / 2.0f, (max - min) / 2.0f}; }
};

// Resources of this kind are JSON files: a list of parts, each a box, sphere or capsule that is tied to a
// bone.
//
//   { "parts": [ { "box": [0.3, 0.2, 0.2], "at": [0, 0.1, 0], "turn": [0, 0, 0], "bone": "Spine" },
//                { "sphere": 0.1, "bone": "Head" }, { "capsule": [0.05, 0.4], "bone": "LeftUpperArm" } ] }
//
// A capsule is radius and whole height and stands upright before its turn.
class Mesh : public Resource {
 public:
  const std::vector<Vec3>& Vertices() const { return vertices_; }
  const std::vector<Vec3>& Normals() const { return normals_; }   // one for each vertex
  const std::vector<Color32>& Colors() const { return colors_; }  // one for each vertex
  const std::vector<std::uint32_t>& Triangles() const {
    return triangles_;
  }  // three places each; their cross product points outwards
  const std::vector<std::string>& Bones() const { return bones_; }  // by name; none: it stands in its object
  // For each vertex the place of its bone in Bones(), in whose space it stands. Empty without bones.
  const std::vector<std::uint8_t>& VertexBones() const { return vertexBones_; }
  int VertexCount() const { return static_cast<int>(vertices_.size()); }
  const Bounds& Extent() const { return extent_; }
  float BoneReach() const { return boneReach_; }      // how far a vertex lies from its bone at most
  std::uint64_t Version() const { return version_; }  // another one after each change

  void SetColors(std::vector<Color32> colors);  // refused unless there is one for each vertex
  std::shared_ptr<Mesh> Copy() const;
  // More corners in the same shape around a point, for what is painted there. `places` tells where the
  // vertices are at present, and grows with them.
  void RefineAround(Vec3 point, float radius, float longestEdge, std::vector<Vec3>& places);

  // Shapes are added to what is there. One with a bone stands in that bone's space.
  void AddBox(Vec3 centre, Vec3 size, Quat turn = kNoTurn, std::string_view bone = {});
  void AddSphere(Vec3 centre, float radius, std::string_view bone = {});
  void AddCapsule(Vec3 centre, float radius, float height, Quat turn = kNoTurn, std::string_view bone = {});
  // Stands upright on as many sides. The upper end is this much wider or narrower; 0 makes a point.
  void AddPrism(Vec3 centre, Vec3 size, int sides, Vec2 top = Vec2(1), Quat turn = kNoTurn,
                std::string_view bone = {});

  static std::shared_ptr<Mesh> FromJson(const Json& file, const std::string& path);
  static std::shared_ptr<Mesh> UnitBox();  // shared by all blocks, which scale it

 private:
  friend class SkinnedRenderer;
  static constexpr std::size_t kMostBones = 256;

  struct Part;  // picture/mesh_solids.cpp
  void AddPart(const Part& part, std::string_view bone);
  std::uint8_t PlaceOf(std::string_view bone);           // makes an absent one
  using Edge = std::pair<std::uint32_t, std::uint32_t>;  // the smaller place first
  static Edge Between(std::uint32_t a, std::uint32_t b);
  void AddMiddle(std::uint32_t a, std::uint32_t b);
  void CutTriangles(const std::vector<Edge>& edges);  // sorted; their middles are the last vertices
  void Measure();

  std::vector<Vec3> vertices_, normals_;
  std::vector<Color32> colors_;
  std::vector<std::uint32_t> triangles_;
  std::vector<std::string> bones_;
  std::vector<std::uint8_t> vertexBones_;
  Bounds extent_;
  float boneReach_ = 0;
  std::uint64_t version_ = 0;
};
