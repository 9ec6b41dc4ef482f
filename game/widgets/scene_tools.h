// Small helpers for screens.
#pragma once

#include "engine/ui/hit_filter.h"

// Ignores taps on a page that is already hidden but still fading out.
class IgnoreUiRaycastWhenInactive : public HitFilter {
 public:
  bool Accepts(Vec2 screenPoint) const override;
};

class TransformDeepChildExtension {
 public:
  // Searches all levels below the parent, including inactive objects. Checks direct children first.
  static SceneObject* FindDeepChild(const SceneObject* parent, const std::string& name);
};
