/*
 * Turns the places of objects into sizes and positions on the screen. MeasuresOf climbs to the
 * root or the topmost canvas, then derives the size, pivot and pixel axes of each object from
 * those of its parent on the way back. Nothing is cached here, so each query walks that path
 * again. The rectangles and positions that callers ask for are read from the result.
 */
#include "engine/ui/place.h"

#include "engine/base/log.h"
#include "engine/ui/placement.h"

Vec2 ShareOf(Anchor anchor) {
  const int index = static_cast<int>(anchor);
  // Anchors count row by row from the top, shares from the bottom. BottomLeft is 6: column 6 % 3 =
  // 0 gives x = 0, and row 6 / 3 = 2 gives y = 1 - 2 / 2 = 0.
  return {static_cast<float>(index % 3) / 2, 1 - static_cast<float>(index / 3) / 2};
}

Place::Place(Anchor anchor, Vec2 position, Vec2 size)
    : Place(ShareOf(anchor), ShareOf(anchor), ShareOf(anchor), position, size) {}

Place::Place(Vec2 anchorMin, Vec2 anchorMax, Vec2 pivot, Vec2 position, Vec2 size)
    : anchorMin(anchorMin), anchorMax(anchorMax), pivot(pivot), position(position), size(size) {}

Place Place::Fill(Insets insets) {
  Place place;
  place.size = {-insets.left - insets.right, -insets.top - insets.bottom};
  // The pivot is in the middle, so unequal insets shift it by half their difference: left 30 and
  // right 10 make the width 40 smaller and move the center 10 to the right.
  place.position = {(insets.left - insets.right) / 2, (insets.bottom - insets.top) / 2};
  return place;
}

Placement& Placement::Of(SceneObject& object) {
  Placement* placement = Find(object);
  return placement ? *placement : object.Add<Placement>();
}

const Place& Placement::SoundPlace() {
  const bool sound = IsFinite(place.anchorMin) && IsFinite(place.anchorMax) && IsFinite(place.pivot) &&
                     IsFinite(place.position) && IsFinite(place.size);
  if (sound) {
    lastSound_ = place;
  } else {
    Log::Warning("The place of " + Owner().Description() + " isn't finite, so the last valid one is kept.");
    // Writing it back means that one bad value is logged once, not at each query. Before any valid
    // place was seen, this is the default, which fills the parent.
    place = lastSound_;
  }
  return place;
}

Vec2 ScreenSpace::FromScreen(Vec2 pixel) const {
  // The signed area between the axes; it is 0 if they are parallel or one has no length, and then
  // no point can be calculated.
  const float area = right.x * up.y - right.y * up.x;
  if (area == 0) return {kInfinity, kInfinity};
  const Vec2 way = pixel - origin;
  return {(way.x * up.y - way.y * up.x) / area, (right.x * way.y - right.y * way.x) / area};
}

Rect ScreenSpace::Around(const Rect& rect) const {
  const Vec2 corner = ToScreen(rect.Min()), across = right * rect.width, along = up * rect.height;
  // Rotation or a negative scale can point an axis left or down. Turned by 90 degrees, 30 x 10
  // units have across = (0, 30) and along = (-10, 0), so the box starts 10 to the left of the
  // corner.
  const Vec2 low = corner + glm::min(across, Vec2(0)) + glm::min(along, Vec2(0));
  const Vec2 high = corner + glm::max(across, Vec2(0)) + glm::max(along, Vec2(0));
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

namespace {

Vec2 Flat(Vec3 v) {
  return {v.x, v.y};
}

const Canvas* CanvasAt(const Placement* placement) {
  return placement ? placement->canvas.Get() : nullptr;
}

bool HasCanvasAbove(const SceneObject& object) {
  for (const SceneObject* above = object.Parent(); above; above = above->Parent()) {
    if (CanvasAt(Placement::Find(*above))) return true;
  }
  return false;
}

// The position of the pivot in the parent's space.
Vec2 PivotIn(const Measures& parent, const Place& place) {
  // With anchor and pivot (1, 0), position (-40, 40) and a centered parent of 1000 x 600, this
  // gives (500 - 40, -300 + 40) = (460, -260).
  const Vec2 anchor = place.anchorMin + (place.anchorMax - place.anchorMin) * place.pivot;
  return (anchor - parent.pivot) * parent.size + place.position;
}

}

Measures ScreenMeasures(const Canvas* canvas) {
  const float scale = canvas ? canvas->Scale() : 1;
  return {Screen::Size() / scale, {0.5f, 0.5f}, {Screen::Size() / 2.0f, {scale, 0}, {0, scale}}};
}

Measures MeasuresBelow(const Measures& parent, const SceneObject& object, Placement* placement) {
  const Place place = placement ? placement->SoundPlace() : Place();
  Measures own;
  own.size = parent.size * (place.anchorMax - place.anchorMin) + place.size;
  own.pivot = place.pivot;
  const Vec3 scale = object.LocalScale();
  const Quat turn = object.LocalRotation();
  // The object's axes in the parent's units; the parent's space then turns them into pixels. The
  // scale changes only these axes, never own.size.
  const Vec2 right = Flat(turn * kRight) * scale.x, up = Flat(turn * kUp) * scale.y;
  own.space.origin = parent.space.ToScreen(PivotIn(parent, place));
  own.space.right = parent.space.right * right.x + parent.space.up * right.y;
  own.space.up = parent.space.right * up.x + parent.space.up * up.y;
  return own;
}

Measures MeasuresOf(const SceneObject& object) {
  Placement* placement = Placement::Find(object);
  const Canvas* canvas = CanvasAt(placement);
  // A canvas inside another canvas is measured like an ordinary child; only the topmost one starts
  // from the screen.
  if (!object.Parent() || (canvas && !HasCanvasAbove(object))) return ScreenMeasures(canvas);
  return MeasuresBelow(MeasuresOf(*object.Parent()), object, placement);
}

Place& PlaceOf(SceneObject& object) {
  return Placement::Of(object).place;
}
Rect RectOf(const SceneObject& object) {
  return MeasuresOf(object).Area();
}
ScreenSpace ScreenSpaceOf(const SceneObject& object) {
  return MeasuresOf(object).space;
}
Rect ScreenRectOf(const SceneObject& object) {
  const Measures measures = MeasuresOf(object);
  return measures.space.Around(measures.Area());
}

Vec2 PositionIn(const SceneObject& space, const SceneObject& object) {
  // For a direct child, don't convert to the screen and back: that loses precision, or everything if the
  // space is scaled to 0.
  if (object.Parent() == &space) {
    Placement* placement = Placement::Find(object);
    return PivotIn(MeasuresOf(space), placement ? placement->SoundPlace() : Place());
  }
  return ScreenSpaceOf(space).FromScreen(ScreenSpaceOf(object).origin);
}
