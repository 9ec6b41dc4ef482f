// The place of an object on the screen, relative to its parent's rectangle. Uses the canvas's units; y points
// up.
#pragma once

#include "engine/base/math.h"

class SceneObject;

enum class Anchor { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight };
Vec2 ShareOf(Anchor anchor);  // position in a rectangle, as shares from its lower left corner

struct Insets {
  float left = 0, right = 0, top = 0, bottom = 0;
  bool operator==(const Insets&) const = default;
};

//   button->place = {Anchor::BottomRight, {-40, 40}, {320, 96}};
//   panel->place = Place::Fill({.left = 20, .right = 20});
struct Place {
  Vec2 anchorMin{0, 0}, anchorMax{1, 1};  // the anchored area, as shares of the parent's rectangle
  Vec2 pivot{0.5f, 0.5f};  // as shares of its own rectangle; the object turns and scales around this point
  Vec2 position{0, 0};     // of the pivot, relative to the same point of the anchored area
  Vec2 size{0, 0};         // added to the size of the anchored area: 0 fills it exactly

  Place() = default;  // fills the parent
  // Puts a point of its own rectangle at the same point of the parent's.
  Place(Anchor anchor, Vec2 position, Vec2 size);
  Place(Vec2 anchorMin, Vec2 anchorMax, Vec2 pivot, Vec2 position, Vec2 size);
  static Place Fill(Insets insets = {});
  bool operator==(const Place&) const = default;
};

// Every object below a canvas has a place. By default, it fills its parent. If a value isn't finite, a
// warning is logged and the last valid place is restored.
Place& PlaceOf(SceneObject& object);

Rect RectOf(const SceneObject& object);        // its own rectangle in units, relative to its pivot
Rect ScreenRectOf(const SceneObject& object);  // in screen pixels from the lower left corner

// The object's pivot in the units of another object's space. The origin is that other object's pivot.
Vec2 PositionIn(const SceneObject& space, const SceneObject& object);

// Converts between an object's own space and the screen. Includes the rotation and scale of the object and
// its parents.
struct ScreenSpace {
  Vec2 origin{0, 0}, right{1, 0}, up{0, 1};  // the pivot, and one unit along each axis, in pixels

  Vec2 ToScreen(Vec2 point) const { return origin + right * point.x + up * point.y; }
  Vec2 FromScreen(Vec2 pixel) const;    // infinite if the object is scaled to 0
  Rect Around(const Rect& rect) const;  // the bounding box in pixels of a rectangle in this space
};
ScreenSpace ScreenSpaceOf(const SceneObject& object);
