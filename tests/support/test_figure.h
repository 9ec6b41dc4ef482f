// A figure of twelve bones for tests: each bone carries a hit box and a kinematic body, joined to the bone
// above.
#pragma once

#include "engine/scene/scene_object.h"

// Hips > Spine > Chest > Head, and below the chest LeftUpperArm > LeftLowerArm > LeftHand and the same on the
// right; below the hips LeftLeg and RightLeg.
struct TestFigure {
  SceneObject* root = nullptr;      // the pivot, 0.95 above the ground, as an avatar's
  SceneObject* skeleton = nullptr;  // below the root; the hips hang here
  std::vector<SceneObject*> bones;  // parents first
  SceneObject *leftHand = nullptr, *rightHand = nullptr;

  SceneObject& Bone(std::string_view name) const;
};

// Adds the skeleton to the object. It looks along its forward axis, arms hanging down.
TestFigure BuildTestFigure(SceneObject& root);
