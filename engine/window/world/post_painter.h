// Draws the picture of the world to the screen, with the effects of the scene.
#pragma once

#include "engine/picture/post_effects.h"
#include "engine/window/gpu/gpu.h"

class PostPainter {
 public:
  PostPainter();
  // Draws to the window's own framebuffer (0), which stays bound.
  void Paint(const GpuTexture& picture, const PostEffects& effects, Vec2 screen);

 private:
  struct Glow {
    GpuTexture texture;
    GpuFramebuffer target;
  };
  void MakeGlow(int width, int height);
  void PaintGlow(const GpuTexture& from, const Glow& to, Vec2 step, float threshold);

  GpuProgram spread_, finish_;
  GpuShape wholeScreen_;
  std::array<Glow, 2> glow_;  // the bright places, blurred first horizontally, then vertically
};
