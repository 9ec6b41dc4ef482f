// A picture with smooth edges. It is drawn here first, then copied to where it is needed. Smooth edges would
// take a processor three times as long, so it draws without them.
#pragma once

#include "engine/window/gpu/gpu.h"

class SmoothTarget {
 public:
  void Begin(int width, int height);  // binds and clears it
  // Copies the picture to a rectangle of a framebuffer, which stays bound. If their sizes differ, this needs
  // another copy.
  void CopyTo(GLuint framebuffer, int x, int y, int width, int height);
  const GpuTexture& Finish();  // returns it as a texture; leaves another framebuffer bound

 private:
  void Make(int width, int height);
  void MakeTexture(GLenum target);  // for the framebuffer that is bound to this target

  struct Buffers {
    GLuint color = 0, depth = 0;
    Buffers();
    ~Buffers();
    Buffers(const Buffers&) = delete;
    Buffers& operator=(const Buffers&) = delete;
  };
  Buffers buffers_;
  GpuFramebuffer drawn_, finished_;
  GpuTexture texture_;
  int samples_ = Gpu::IsProcessor() ? 0 : 4;
  int width_ = 0, height_ = 0;
};
