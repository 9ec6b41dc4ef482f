/*
 * Accepts taps only while the object is active, and searches object trees by name.
 */
#include "game/widgets/scene_tools.h"

bool IgnoreUiRaycastWhenInactive::Accepts(Vec2) const {
  return Owner().Active();
}

SceneObject* TransformDeepChildExtension::FindDeepChild(const SceneObject* parent, const std::string& name) {
  if (!parent) return nullptr;
  if (SceneObject* direct = parent->FindChild(name)) return direct;
  // Goes depth first: a deep match under one child comes before a shallower one under the next.
  for (const SceneObject* child : parent->Children()) {
    if (SceneObject* found = FindDeepChild(child, name)) return found;
  }
  return nullptr;
}
