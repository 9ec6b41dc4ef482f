// What lies under a pointer.
#pragma once

#include "engine/ui/widget.h"

namespace Pointer {

SceneObject* ObjectAt(Vec2 screenPoint);   // the topmost one that catches pointers, or none
SceneObject* ControlAt(Vec2 screenPoint);  // what a press there would reach, or none
bool IsControl(SceneObject& object);       // it listens to presses
bool IsOver(const SceneObject& object);    // one is over this object or a child of it
bool IsDown(const SceneObject& object);    // one went down on this object and is still held

}
