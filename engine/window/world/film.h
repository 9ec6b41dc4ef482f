// Shows the film of a video player: a still picture with the same name as the film, or black.
#pragma once

#include "engine/picture/video_player.h"
#include "engine/window/gpu/gpu.h"

class Film {
 public:
  Film();
  void Paint(const VideoPlayer& player, float aspect);  // covers the whole bound framebuffer

 private:
  GpuProgram program_;
  GpuShape whole_;
  std::string clip_;  // the film to which the loaded still belongs
  GpuTexture still_;
};
