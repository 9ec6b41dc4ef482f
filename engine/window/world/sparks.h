// Draws all particles and lines of a picture in one draw call.
#pragma once

#include "engine/picture/effects.h"
#include "engine/window/gpu/gpu.h"
#include "engine/window/world/eye.h"

class Sparks {
 public:
  Sparks();

  void Begin();
  void Add(const Renderer& renderer);  // ignored if there is nothing to draw here
  void Add(const BirdFlock& flock);
  void Draw(const Camera& camera, const Eye& eye);

 private:
  struct Spark {  // a bar between two points, or a dot if both are the same
    Vec3 from{0}, to{0};
    float width = 0;
    Vec4 color{0};  // multiplied by its opacity; light that is added has opacity 0
    float softness = 0;
    float trail = 0;  // how much a bar fades towards its start
  };
  struct Source {
    Bounds bounds;
    int layer = 0;
    std::size_t first = 0, count = 0;  // its range in sparks_
  };
  void AddParticles(const Particles& particles, const Renderer& renderer);
  void AddLine(const Line& line);
  // Adds a source with all sparks starting at `first`.
  void EndSource(const Bounds& bounds, int layer, std::size_t first);

  GpuProgram program_;
  GpuBuffer buffer_;
  GpuShape shape_;
  std::vector<Spark> sparks_, seen_;
  std::vector<Source> sources_;
  std::vector<std::pair<float, std::size_t>> order_;
};
