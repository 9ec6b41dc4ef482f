// Finds out what is under a pointer.
#pragma once

#include "engine/ui/widget.h"

namespace Pointer {

SceneObject* ObjectAt(Vec2 screenPoint);   // the topmost object that catches pointers, or null
SceneObject* ControlAt(Vec2 screenPoint);  // the object that would receive a press there, or null
bool IsControl(SceneObject& object);       // whether it receives presses
bool IsOver(const SceneObject& object);    // whether a pointer is over this object or one below it
bool IsDown(const SceneObject& object);    // whether releasing a pointer now would tap this object

}
