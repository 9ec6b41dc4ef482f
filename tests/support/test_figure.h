// A figure of twelve bones for tests. Each bone has a hit box and a kinematic body, which is joined to the
// parent's.
#pragma once

#include "engine/scene/scene_object.h"

// Hips > Spine > Chest > Head. Under the chest: LeftUpperArm > LeftLowerArm > LeftHand, and the same on the
// right. Under the hips: LeftLeg and RightLeg.
struct TestFigure {
  SceneObject* root = nullptr;      // the pivot, 0.95 above the ground like an avatar's
  SceneObject* skeleton = nullptr;  // child of the root, and parent of the hips
  std::vector<SceneObject*> bones;  // parents first
  SceneObject *leftHand = nullptr, *rightHand = nullptr;

  SceneObject& Bone(std::string_view name) const;
};

// Adds the skeleton to the object. It faces the object's forward direction, with its arms hanging down.
TestFigure BuildTestFigure(SceneObject& root);
