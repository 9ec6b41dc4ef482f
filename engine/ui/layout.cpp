/*
 * Places children one after another along an axis, measures the space that they need, and fits an
 * object to its content. Placing and measuring go through the same filter, so skipped children
 * take up neither room nor spacing. FitToContent asks the layout or text on its own object for the
 * wanted size and writes that into its place.
 */
#include "engine/ui/layout.h"

#include "engine/ui/placement.h"
#include "engine/ui/text.h"

namespace {

bool IsLaidOut(const SceneObject& child) {
  if (!child.ActiveSelf() || child.Ending()) return false;
  const auto* element = child.Get<LayoutElement>();
  return !element || !element->Enabled() || !element->leftOut;
}

bool Stretches(const Place& place, int axis) {
  return place.anchorMin[axis] != place.anchorMax[axis];
}

// Calls use(child, its place, its size).
template <class Use>
void EachLaidOut(const SceneObject& parent, Use&& use) {
  for (SceneObject* child : parent.Children()) {
    if (!IsLaidOut(*child)) continue;
    Place& place = PlaceOf(*child);
    // With its anchors apart on either axis, a child's stored size isn't its real one, so the
    // resulting rectangle is measured instead.
    const bool fixed = !Stretches(place, 0) && !Stretches(place, 1);
    use(*child, place, fixed ? place.size : RectOf(*child).Size());
  }
}

// Both axes start at the upper left corner.
void PlaceAtStart(Place& place, int axis, float distance, float size) {
  const float start = axis == 0 ? 0 : 1;
  place.anchorMin[axis] = place.anchorMax[axis] = start;
  place.size[axis] = size;
  // Positions refer to the pivot: at distance 10, a size of 100 with a pivot of 0.5 gives x = 60,
  // or y = -60, as y points up.
  place.position[axis] = axis == 0 ? distance + place.pivot.x * size : -distance - (1 - place.pivot.y) * size;
}

}

void Layout::PlaceAlong(int axis) {
  const int across = 1 - axis;
  float distance = axis == 0 ? insets.left : insets.top;
  EachLaidOut(Owner(), [&](SceneObject&, Place& child, Vec2 size) {
    // This joins the anchors along the axis, so a child that stretched that way keeps its measured
    // size from now on.
    PlaceAtStart(child, axis, distance, size[axis]);
    // A child that fills the whole width or height keeps doing so.
    if (!Stretches(child, across)) {
      PlaceAtStart(child, across, axis == 0 ? insets.top : insets.left, size[across]);
    }
    distance += size[axis] + spacing;
  });
}

Vec2 Layout::SizeAlong(int axis) const {
  const int across = 1 - axis;
  Vec2 sum{0};
  int count = 0;
  EachLaidOut(Owner(), [&](SceneObject&, const Place& child, Vec2 size) {
    sum[axis] += size[axis];
    // A stretching child gets this size from the parent, so it can't help to determine it.
    if (!Stretches(child, across)) sum[across] = std::max(sum[across], size[across]);
    ++count;
  });
  // Three children have two gaps; without children, the maximum prevents a negative one.
  sum[axis] += spacing * static_cast<float>(std::max(0, count - 1));
  return sum + Vec2(insets.left + insets.right, insets.top + insets.bottom);
}

void FitToContent::UpdateLayout() {
  Vec2 wanted;
  if (const auto* layout = Get<Layout>()) {
    wanted = layout->ContentSize();
  } else if (const auto* text = Get<Text>()) {
    wanted = text->PreferredSize();
  } else {
    return;
  }
  const SceneObject* parent = Owner().Parent();
  const bool inLayout = parent && parent->Get<Layout>();  // the parent's size may depend on this one
  for (const int axis : {0, 1}) {
    if (!(axis == 0 ? width : height)) continue;
    // Joined anchors make the size independent of the parent's, which would otherwise feed back
    // into it.
    if (inLayout) place.anchorMax[axis] = place.anchorMin[axis];
    float& size = place.size[axis];
    // A stretching size is relative to the anchors, so only the difference is added: -20 with a
    // width of 300 becomes -70 if 250 is wanted.
    size = Stretches(place, axis) ? size + wanted[axis] - Rect().Size()[axis] : wanted[axis];
  }
}
