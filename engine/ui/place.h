// Where something lies on the screen: in relation to its parent's rectangle, in the canvas's units, y
// upwards.
#pragma once

#include "engine/base/math.h"

class SceneObject;

enum class Anchor { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight };
Vec2 ShareOf(Anchor anchor);  // as shares of a rectangle, from its lower left corner

struct Insets {
  float left = 0, right = 0, top = 0, bottom = 0;
  bool operator==(const Insets&) const = default;
};

//   button->place = {Anchor::BottomRight, {-40, 40}, {320, 96}};
//   panel->place = Place::Fill({.left = 20, .right = 20});
struct Place {
  Vec2 anchorMin{0, 0}, anchorMax{1, 1};  // the anchored area, as shares of the parent's rectangle
  Vec2 pivot{0.5f, 0.5f};  // as shares of its own rectangle; it turns and grows about this point
  Vec2 position{0, 0};     // of the pivot, from the same point of the anchored area
  Vec2 size{0, 0};         // what is added to the anchored area: 0 just fills it

  Place() = default;                               // fills the parent
  Place(Anchor anchor, Vec2 position, Vec2 size);  // at one point of the parent, by the same point of its own
  Place(Vec2 anchorMin, Vec2 anchorMax, Vec2 pivot, Vec2 position, Vec2 size);
  static Place Fill(Insets insets = {});
  bool operator==(const Place&) const = default;
};

// Every object below a canvas has a place; one that was never given any fills its parent. What isn't finite
// is replaced by the last sound place, with a warning.
Place& PlaceOf(SceneObject& object);

Rect RectOf(const SceneObject& object);        // its own rectangle in units, from its pivot
Rect ScreenRectOf(const SceneObject& object);  // in screen pixels, from the lower left

// The object's pivot in units of another object's space, whose origin is that object's pivot.
Vec2 PositionIn(const SceneObject& space, const SceneObject& object);

// How an object's own space lies on the screen, turned and scaled with the object and its parents.
struct ScreenSpace {
  Vec2 origin{0, 0}, right{1, 0}, up{0, 1};  // the pivot, and one unit along each axis, in pixels

  Vec2 ToScreen(Vec2 point) const { return origin + right * point.x + up * point.y; }
  Vec2 FromScreen(Vec2 pixel) const;    // infinite for an object scaled to nothing
  Rect Around(const Rect& rect) const;  // the pixels that a rectangle of this space touches
};
ScreenSpace ScreenSpaceOf(const SceneObject& object);
