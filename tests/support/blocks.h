// Builds simple parts of a level for tests.
#pragma once

#include "engine/physics/casts.h"
#include "engine/scene/find.h"

inline BoxCollider& AddBlock(Vec3 at, Vec3 size, Vec3 turn = Vec3{0}) {
  SceneObject& object = Create("Block");
  object.SetPose(at, Euler(turn));
  auto& box = object.Add<BoxCollider>();
  box.size = size;
  return box;
}
