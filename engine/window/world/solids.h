// Draws everything that consists of triangles: blocks, guns and characters, with any meshes, materials and
// bones. With a graphics card, DrawPicked() takes a single draw call.
#pragma once

#include "engine/picture/light.h"
#include "engine/picture/renderers.h"
#include "engine/window/world/mesh_table.h"

// Value of "_Burn" from which little is left of a burning object, so that it casts no shadow.
constexpr float kBurnt = 0.3f;

struct DrawnSolid {
  Bounds bounds;
  int layer = 0;
  int firstCell = 0;  // where its description starts in the table of objects
  MeshTable::Place mesh;
  bool shown = true, castsShadow = true;
  bool still = false;               // casts a shadow, and never moves
  bool clear = false;               // transparent: drawn after all others, the farthest first
  bool painted = false;             // has a skin
  bool hides = false;               // an opaque box: what is behind it is invisible
  std::optional<glm::mat4x3> pose;  // empty if bones move it
};

class Solids {
 public:
  static constexpr int kMostLamps = 16;

  Solids();

  void BeginFrame() { meshes_.BeginFrame(); }

  // First add everything, then call Use(), then draw any number of passes.
  void Begin();
  void AddLamp(const Light& lamp);  // before all solids; the strongest first, because there is a limit
  void Add(const Renderer& renderer);
  const std::vector<DrawnSolid>& All() const { return solids_; }
  int Lamps() const { return lamps_; }
  void Use();  // binds the tables to units 0 and 1

  // Adds a solid to the next DrawPicked(). If an eye is given, parts of it that face away may be missing.
  void Pick(const DrawnSolid& solid, std::optional<Vec3> eye = {});
  void DrawPicked();

 private:
  struct Group {
    float number = 0, firstCell = 0;
  };
  void Describe(const Material* material, const MaterialValues& own, int flags);
  void AddPose(const glm::mat4x3& pose);

  MeshTable meshes_;
  GpuTable objects_{GL_RGBA32F};
  std::vector<Vec4> cells_;
  std::vector<DrawnSolid> solids_;
  int lamps_ = 0;

  GpuBuffer groupBuffer_;
  GpuBuffer corners_;  // of each triangle of a group: the numbers of its vertices
  GpuShape shape_;
  std::vector<Group> groups_;
};
