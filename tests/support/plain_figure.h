// The bones of the test figure without its hit boxes.
#pragma once

#include "engine/scene/scene_object.h"

namespace plain {

// Holds plain pointers, so it doesn't keep the objects alive. Bone throws std::out_of_range for an
// unknown name.
struct TestFigure {
  SceneObject *root, *skeleton;
  SceneObject *leftHand = nullptr, *rightHand = nullptr;
  std::map<std::string, SceneObject*> bones = {};
  SceneObject& Bone(const std::string& name) const { return *bones.at(name); }
};

inline TestFigure BuildTestFigure(SceneObject& root) {
  TestFigure figure{&root, &root.AddChild("Skeleton")};
  const auto add = [&](SceneObject& above, const std::string& name, Vec3 at) -> SceneObject& {
    SceneObject& bone = above.AddChild(name);
    bone.SetLocalPosition(at);
    // Stores the bone under its name and returns it, so that the next one can hang below it.
    return *(figure.bones[name] = &bone);
  };
  SceneObject& spine = add(*figure.skeleton, "Spine", {0, 0.15f, 0});
  add(spine, "Head", {0, 0.5f, 0});
  // Each position is relative to the bone above. While no bone is turned, the left hand is at x =
  // -0.24 and y = 0.15 + 0.4 - 0.29 - 0.27 = -0.01 from the skeleton.
  for (const float side : {-1.0f, 1.0f}) {
    const std::string name = side < 0 ? "Left" : "Right";
    SceneObject& upper = add(spine, name + "UpperArm", {side * 0.24f, 0.4f, 0});
    SceneObject& lower = add(upper, name + "LowerArm", {0, -0.29f, 0});
    (side < 0 ? figure.leftHand : figure.rightHand) = &add(lower, name + "Hand", {0, -0.27f, 0});
  }
  return figure;
}

}

using plain::BuildTestFigure;
using plain::TestFigure;
