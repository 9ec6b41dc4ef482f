// A list of records that shaders read by index, using texelFetch on a samplerBuffer.
#pragma once

#include "engine/window/gpu/gpu.h"

class GpuTable {
 public:
  explicit GpuTable(GLenum format) {  // the format of one cell, such as GL_RGBA32F
    GLuint id = 0;
    glGenTextures(1, &id);
    texture_ = GpuObject<gpu::RemoveTexture>(id);
    glBindTexture(GL_TEXTURE_BUFFER, id);
    glBindBuffer(GL_TEXTURE_BUFFER, buffer.Id());  // the buffer only exists after it has been bound
    glTexBuffer(GL_TEXTURE_BUFFER, format, buffer.Id());
  }

  GpuBuffer buffer;

  void Use(int unit) const {
    glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(unit));
    glBindTexture(GL_TEXTURE_BUFFER, texture_.Id());
  }

 private:
  GpuObject<gpu::RemoveTexture> texture_;
};
