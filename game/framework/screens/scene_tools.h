// Small helpers of many screens.
#pragma once

#include "engine/ui/hit_filter.h"

// A page that fades out after it was hidden catches no more taps.
class IgnoreUiRaycastWhenInactive : public HitFilter {
 public:
  bool Accepts(Vec2 screenPoint) const override;
};

class TransformDeepChildExtension {
 public:
  // Anywhere below, hidden ones too; a direct child of that name comes before any deeper one.
  static SceneObject* FindDeepChild(const SceneObject* parent, const std::string& name);
};
