// Makes a hand reach a point by bending its arm, or a foot by bending its leg.
#pragma once

#include "engine/scene/scene_object.h"

struct HandGoal {
  Vec3 position{0};
  Quat rotation = kNoTurn;
  float positionWeight = 0, rotationWeight = 0;  // 0 to 1
};

// The hand's parent and grandparent are the two bones of the arm. Without them, only the hand turns.
void ReachFor(SceneObject& hand, const HandGoal& goal);
