// Draws single models, for portraits and previews.
#pragma once

#include "engine/window/gpu/smooth_target.h"
#include "engine/window/text/atlas.h"
#include "engine/window/world/surfaces.h"

// The background and frame of a portrait. Colours are multiplied by their opacity.
struct PortraitGround {
  Vec4 upper{0}, lower{0}, frame{0};
};

class Stage {
 public:
  explicit Stage(Surfaces& surfaces);

  // The models that are drawn, until the next Clear().
  void Clear() { models_.clear(); }
  // Adds everything that the object shows, even if it is inactive. Children that were deactivated themselves
  // are left out.
  void Add(const SceneObject& object);
  const std::vector<const Renderer*>& Models() const { return models_; }

  void PaintInto(Atlas& atlas, const AtlasPlace& place, const Eye& eye, const PortraitGround& ground);
  // Draws over the screen. Both rectangles are in pixels from the lower left corner.
  void PaintOver(Vec2 screen, const Rect& place, const Rect& clip, const Eye& eye, float opacity);

 private:
  // The part of a picture at this place of the screen in which the models appear.
  Rect PartWithModels(const Eye& eye, const Rect& whole) const;
  const GpuTexture& Paint(const Eye& eye, int width, int height, SmoothTarget& target);
  void Compose(const GpuTexture& picture, Vec2 size, const PortraitGround& ground, float opacity,
               bool upsideDown);

  Surfaces& surfaces_;
  SmoothTarget portrait_, preview_;
  GpuProgram composing_;
  GpuShape whole_;
  std::vector<const Renderer*> models_;
};

// The stage of the open window.
Stage& WorldStage();
