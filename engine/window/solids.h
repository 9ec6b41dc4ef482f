// Everything that is made of triangles: blocks, guns and figures, whatever their meshes, materials and bones.
// Each pass of a picture takes one draw call.
#pragma once

#include "engine/picture/light.h"
#include "engine/picture/renderers.h"
#include "engine/window/mesh_table.h"

constexpr float kBurnt = 0.3f;  // "_Burn": from here on little is left of what burns, so it casts no shadow

struct DrawnSolid {
  Bounds bounds;
  int layer = 0;
  int firstCell = 0;  // of its description in the table of objects
  MeshTable::Place mesh;
  bool shown = true, castsShadow = true;
  bool clear = false;  // seen through: drawn after all others, the farthest first
};

class Solids {
 public:
  static constexpr int kMostLamps = 16;

  void BeginFrame() { meshes_.BeginFrame(); }

  // First what is there, then Use, then as many passes as wanted.
  void Begin();
  void AddLamp(const Light& lamp);  // before all solids; the strongest come first
  void Add(const Renderer& renderer);
  const std::vector<DrawnSolid>& All() const { return solids_; }
  int Lamps() const { return lamps_; }
  void Use();  // binds the tables to the units 0 and 1

  void Pick(const DrawnSolid& solid);  // for the next drawing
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
  GpuShape shape_;
  bool shapeIsReady_ = false;
  std::vector<Group> groups_;
};
