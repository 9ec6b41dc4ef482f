// Triangles, and the bones that move them.
#pragma once

#include "engine/base/json.h"
#include "engine/storage/resources.h"

struct Color32 {
  std::uint8_t r = 255, g = 255, b = 255, a = 255;
  bool operator==(const Color32&) const = default;
};

struct Bounds {
  Vec3 centre{0}, reach{0};  // `reach` is half the size

  Vec3 Min() const { return centre - reach; }
  Vec3 Max() const { return centre + reach; }
  std::array<Vec3, 8> Corners() const;
  static Bounds Between(Vec3 min, Vec3 max) { return {(min + max) / 2.0f, (max - min) / 2.0f}; }
};

// Loaded as a resource from JSON files: a list of parts. Each is a box, sphere or capsule, and can be
// attached to a bone.
//
//   { "parts": [ { "box": [0.3, 0.2, 0.2], "at": [0, 0.1, 0], "turn": [0, 0, 0], "bone": "Spine" },
//                { "sphere": 0.1, "bone": "Head" }, { "capsule": [0.05, 0.4], "bone": "LeftUpperArm" } ] }
//
// A capsule's numbers are its radius and total height. Before it is turned, it stands upright.
class Mesh : public Resource {
 public:
  const std::vector<Vec3>& Vertices() const { return vertices_; }
  const std::vector<Vec3>& Normals() const { return normals_; }   // one for each vertex
  const std::vector<Color32>& Colors() const { return colors_; }  // one for each vertex
  // Three indices of vertices for each triangle. Their cross product points outwards.
  const std::vector<std::uint32_t>& Triangles() const { return triangles_; }
  // The names of the bones. Empty if the mesh follows its object.
  const std::vector<std::string>& Bones() const { return bones_; }
  // For each vertex, the index of its bone in Bones(). Vertices are in their bone's space. Empty without
  // bones.
  const std::vector<std::uint8_t>& VertexBones() const { return vertexBones_; }
  int VertexCount() const { return static_cast<int>(vertices_.size()); }
  const Bounds& Extent() const { return extent_; }
  float BoneReach() const { return boneReach_; }      // the longest distance between a vertex and its bone
  std::uint64_t Version() const { return version_; }  // changes whenever the mesh does

  void SetColors(std::vector<Color32> colors);  // ignored unless there is one for each vertex
  std::shared_ptr<Mesh> Copy() const;
  // Adds vertices around a point, without changing the shape, so that details can be painted there. `places`
  // contains the current positions of all vertices, and is extended.
  void RefineAround(Vec3 point, float radius, float longestEdge, std::vector<Vec3>& places);

  // The following functions add shapes to the mesh. If a bone is given, positions are in that bone's space.
  void AddBox(Vec3 centre, Vec3 size, Quat turn = kNoTurn, std::string_view bone = {});
  void AddSphere(Vec3 centre, float radius, std::string_view bone = {});
  void AddCapsule(Vec3 centre, float radius, float height, Quat turn = kNoTurn, std::string_view bone = {});
  // Adds an upright prism with this many sides. `top` scales the width of the upper end; 0 makes a point.
  void AddPrism(Vec3 centre, Vec3 size, int sides, Vec2 top = Vec2(1), Quat turn = kNoTurn,
                std::string_view bone = {});

  static std::shared_ptr<Mesh> FromJson(const Json& file, const std::string& path);
  static std::shared_ptr<Mesh> UnitBox();  // used by all blocks, each with its own scale

 private:
  friend class SkinnedRenderer;
  static constexpr std::size_t kMostBones = 256;

  struct Part;  // picture/mesh_solids.cpp
  void AddPart(const Part& part, std::string_view bone);
  std::uint8_t IndexOf(std::string_view bone);           // adds a missing bone
  using Edge = std::pair<std::uint32_t, std::uint32_t>;  // the smaller index first
  static Edge Between(std::uint32_t a, std::uint32_t b);
  void AddMiddle(std::uint32_t a, std::uint32_t b);
  // Divides triangles at these edges, which must be sorted. Their middles must be the last vertices.
  void CutTriangles(const std::vector<Edge>& edges);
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
