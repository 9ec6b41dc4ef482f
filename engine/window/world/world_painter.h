// Draws what the cameras see.
#pragma once

#include "engine/scene/scene_object.h"
#include "engine/window/gpu/gpu.h"

// Both need the OpenGL context of the window, so call EndWorldPainter before it closes.
void StartWorldPainter();
void EndWorldPainter();

// Draws the views of all cameras in their order, to the window's own framebuffer (0), which has this size.
// Widgets are drawn after this.
void PaintWorld(Vec2 screen);

// Draws the models below a widget into its rectangle: in front of the widgets drawn so far, and behind later
// ones. Called for widgets with a child that has no Place. The rectangle shows a height of 2.1 metres, with
// the widget's origin in the middle. The view is along the widget's forward axis.
bool HasModels(const SceneObject& widget);
void PaintModels(const SceneObject& widget, const Rect& pixels, const Rect& clip, float opacity);
