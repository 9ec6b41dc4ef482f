// What a video player shows before its camera: the still beside the film's file, or black.
#pragma once

#include "engine/picture/video_player.h"
#include "engine/window/gpu.h"

class Film {
 public:
  Film();
  void Paint(const VideoPlayer& player, float aspect);  // over the whole bound framebuffer

 private:
  GpuProgram program_;
  GpuShape whole_;
  std::string clip_;  // whose still is held
  GpuTexture still_;
};
