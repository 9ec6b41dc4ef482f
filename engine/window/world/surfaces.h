// Lights and draws solids, both in the world and as single models.
#pragma once

#include "engine/window/world/grains.h"
#include "engine/window/world/light_grid.h"
#include "engine/window/world/shadow_map.h"
#include "engine/window/world/solids.h"
#include "engine/window/world/weather.h"

class Surfaces {
 public:
  Surfaces();
  Solids solids;

  // True if a processor draws in a simpler way, to reach 60 frames per second. At quality "High" and above,
  // it draws like a graphics card.
  static bool AreSimple();

  // Sets the light and the view for everything that is drawn next. Without a shadow map, there are no
  // shadows.
  void Begin(const Weather& weather, const Eye& eye, const ShadowMap* shadows,
             const LightGrid* lamps = nullptr);

  // Chooses what is drawn next, after Begin(): solids with skins, or all others.
  void Use(bool withSkins) const { (withSkins ? forSkins_ : program_)->Use(); }

 private:
  enum class Shading;
  struct SharedPicture {
    std::shared_ptr<Texture> source;
    GpuTexture texture;
  };
  static GpuProgram Make(Shading shading);
  const GpuProgram* Ready(Shading shading);
  void UsePictures();
  Grains grains_;
  std::array<SharedPicture, 2> pictures_;
  std::array<GpuProgram, 4> programs_;  // one for each shading, made when it is first needed
  const GpuProgram *program_ = nullptr, *forSkins_ = nullptr;
};
