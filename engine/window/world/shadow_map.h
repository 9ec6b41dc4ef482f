// The depth of all solids around the eye, as seen from the sun. It shows which places are in the shade.
#pragma once

#include "engine/picture/quality.h"
#include "engine/window/world/eye.h"
#include "engine/window/world/solids.h"

class ShadowMap {
 public:
  ShadowMap();

  // Leaves another framebuffer bound. Draws nothing without a sun or if shadows are turned off.
  void Draw(Solids& solids, const Eye& eye, Vec3 sunDirection, bool wanted);
  // The same for a processor: only shadows of what never moves, but in the whole level. It only takes time in
  // a new scene, and after something has been destroyed.
  void DrawStill(Solids& solids, Vec3 sunDirection, bool wanted);
  void Set(const GpuProgram& program, int unit) const;  // for the program in use

 private:
  void MakeTexture(int side);
  void Aim(Vec3 middle, Vec3 sunDirection, float radius);
  void AimAtLevel(Vec3 sunDirection);
  Rect PixelsOf(const Bounds& solid) const;
  Rect PixelsOfChanges() const;
  void Clear();
  void DrawPicked(Solids& solids, float slopeBias);

  GpuProgram program_;
  GpuTexture texture_;
  GpuFramebuffer target_;
  glm::mat4 toShadow_{1};
  float distance_ = 0, texel_ = 0, softness_ = 0;  // metres, metres, texels
  float radius_ = 0;
  Vec3 centre_{0};
  std::vector<Bounds> casters_, castersBefore_;  // in the last two calls of DrawStill()
  Vec3 sun_{0};                                  // in the last of them
  Vec2 apart_{0};                                // half the way between two look-ups
};
