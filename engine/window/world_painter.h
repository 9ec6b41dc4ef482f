// Draws what the cameras see.
#pragma once

#include "engine/scene/scene_object.h"
#include "engine/window/gpu.h"

// With the window's context; EndWorldPainter comes before the window closes.
void StartWorldPainter();
void EndWorldPainter();

// All cameras in their order, into the window's own framebuffer (0) of this size. The widgets follow.
void PaintWorld(Vec2 screen);

// Models that hang below a widget stand in its rectangle: before the widgets drawn so far, behind the later
// ones. Called for widgets that have a child without a place of its own. The widget's own origin is in the
// middle of the rectangle, which is 2.1 metres high; the eye looks along the widget's forward axis.
bool HasModels(const SceneObject& widget);
void PaintModels(const SceneObject& widget, const Rect& pixels, const Rect& clip, float opacity);
