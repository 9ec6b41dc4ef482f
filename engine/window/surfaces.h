// How solids are lit and drawn, for the world and for single models alike.
#pragma once

#include "engine/window/light_grid.h"
#include "engine/window/shadow_map.h"
#include "engine/window/solids.h"
#include "engine/window/weather.h"

class Surfaces {
 public:
  Surfaces();
  Solids solids;
  // What is drawn next is seen like this; without a shadow map nothing is in the shade.
  void Begin(const Weather& weather, const Eye& eye, const ShadowMap* shadows,
             const LightGrid* lamps = nullptr);
  void GoOn() const { program_->Use(); }  // after something else was drawn

 private:
  enum class Shading;
  struct SharedPicture {
    std::shared_ptr<Texture> source;
    GpuTexture texture;
  };
  static GpuProgram Make(Shading shading);
  void Use(Shading shading);
  void UsePictures();
  std::array<SharedPicture, 2> pictures_;
  std::array<GpuProgram, 3> programs_;   // for each shading, made when it is first needed
  const GpuProgram* program_ = nullptr;  // in use
};
