// Finds out what is under a pointer.
#pragma once

#include "engine/ui/widget.h"

namespace Pointer {

SceneObject* ObjectAt(Vec2 screenPoint);   // the topmost object that catches pointers, or null
SceneObject* ControlAt(Vec2 screenPoint);  // the object that would receive a press there, or null
bool IsControl(SceneObject& object);       // whether it receives presses

// Part of the screen where a press would reach the control, if no later area covers it.
struct Area {
  Rect rect;  // in pixels
  Ref<SceneObject> control;
};
std::vector<Area> AreasNear(Vec2 screenPoint, float distance);  // from back to front

bool IsOver(const SceneObject& object);  // whether a pointer is over this object or one below it
bool IsDown(const SceneObject& object);  // whether releasing a pointer now would tap this object

}
