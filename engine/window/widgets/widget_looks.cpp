/*
 * Draws controls that have no sprite in a plain style of plates, tracks and switches. DrawnWidgets
 * collects the widgets of one object, and PaintOwnLook() chooses a drawing from them, or returns
 * false if none applies. The images that a slider or scroll bar moves are recognised through their
 * parent object. Disabled buttons, toggles and fields are drawn fainter, and OpacityByControl()
 * gives the same opacity for objects directly below them.
 */
#include "engine/window/widgets/widget_looks.h"

#include <typeindex>

#include "engine/ui/button.h"
#include "engine/ui/input_field.h"
#include "engine/ui/look.h"
#include "engine/ui/placement.h"
#include "engine/ui/pointer.h"
#include "engine/ui/scroll_bar.h"
#include "engine/ui/slider.h"
#include "engine/ui/toggle.h"

namespace {

constexpr float kDisabled = 0.45f;  // opacity
// How much lighter the top is than the colour itself, and how much darker the bottom.
constexpr float kBulge = 0.03f;
constexpr float kHoverLight = 0.07f, kPressed = 0.82f;
constexpr float kShadowReach = 10, kShadowDrop = 4;  // units
constexpr Color kShadow{0, 0, 0, 0.35f};
constexpr Color kRim{1, 1, 1, 0.1f};
constexpr float kRimWidth = 1.5f, kChosenWidth = 4;
constexpr float kTrack = 12;         // height of a slider's track
constexpr float kSwitchHeight = 44;  // at most
constexpr float kSwitchShape = 1.85f;

enum class Kind { None, Image, Text, Button, Toggle, Field, Slider, Bar };

// Checks each class only once, because dynamic_cast is slow.
Kind KindOf(const Widget& widget) {
  // Never deleted, so it can still be used while the program ends.
  static auto& known = *new std::unordered_map<std::type_index, Kind>;
  const auto found = known.find(typeid(widget));
  if (found != known.end()) return found->second;
  // Later checks replace earlier ones, so a class that matches several gets the last.
  Kind kind = Kind::None;
  if (dynamic_cast<const Image*>(&widget)) kind = Kind::Image;
  if (dynamic_cast<const Text*>(&widget)) kind = Kind::Text;
  if (dynamic_cast<const Button*>(&widget)) kind = Kind::Button;
  if (dynamic_cast<const Toggle*>(&widget)) kind = Kind::Toggle;
  if (dynamic_cast<const InputField*>(&widget)) kind = Kind::Field;
  if (dynamic_cast<const Slider*>(&widget)) kind = Kind::Slider;
  if (dynamic_cast<const ScrollBar*>(&widget)) kind = Kind::Bar;
  return known.emplace(typeid(widget), kind).first->second;
}

// Adds a fixed step and keeps the opacity: the hover step of 0.07 turns 0.5 into 0.57, whereas
// Scaled() with 0.82 turns it into 0.41.
Color Shifted(const Color& color, float by) {
  return {Clamp01(color.r + by), Clamp01(color.g + by), Clamp01(color.b + by), color.a};
}

Color Scaled(const Color& color, float by) {
  return {color.r * by, color.g * by, color.b * by, color.a};
}

Rect Inner(const Rect& rect, float height) {
  // The kept part is centred: a height of 12 in a rectangle 40 high starts 14 above its lower
  // edge.
  const float kept = std::min(height, rect.height);
  return {rect.x, rect.y + (rect.height - kept) / 2, rect.width, kept};
}

Rect RoundAt(Vec2 centre, float size) {
  return {centre.x - size / 2, centre.y - size / 2, size, size};
}

// Returns whether the control's look is an image that fills it, on a child object.
bool HasLookBelow(const SceneObject& object) {
  for (const SceneObject* child : object.Children()) {
    const Placement* placement = child->Active() ? Placement::Find(*child) : nullptr;
    if (!placement) continue;
    // These anchors tie the child to all edges of its parent. Other images, such as a small icon,
    // don't count as the control's look.
    const bool fills = placement->place.anchorMin == Vec2(0, 0) && placement->place.anchorMax == Vec2(1, 1);
    if (fills && DrawnWidgets(*child).image) return true;
  }
  return false;
}

// Draws a raised plate that reacts to the pointer.
void PaintPlate(Brush& brush, const SceneObject& object, const Spot& spot, Color color, bool interactable) {
  // Checked first, because a pressed control usually has the pointer over it as well.
  if (interactable && Pointer::IsDown(object)) {
    color = Scaled(color, kPressed);
  } else if (interactable && Pointer::IsOver(object)) {
    color = Shifted(color, kHoverLight);
  }
  const Rect& rect = spot.rect;
  const Rect below{rect.x, rect.y - kShadowDrop, rect.width, rect.height};
  // The order matters: the plate covers the middle of the shadow, and the rim lies above the
  // plate. A channel of 0.5 becomes 0.53 at the plate's top and 0.47 at its bottom.
  brush.Fill(spot, below, kShadow, {.radius = Look::kCorner, .softness = kShadowReach});
  brush.Fill(spot, rect, Shifted(color, kBulge), Shifted(color, -kBulge), {.radius = Look::kCorner});
  brush.Fill(spot, rect, kRim, kRim.WithAlpha(0), {.radius = Look::kCorner, .border = kRimWidth});
}

Color ColorOf(const Image* image, const Color& otherwise) {
  // A white tint counts as no choice of colour, just like a missing image.
  return image && image->tint != Color::White ? image->tint : otherwise;
}

void PaintButton(Brush& brush, const SceneObject& object, const DrawnWidgets& widgets, Spot spot) {
  const bool interactable = widgets.button->interactable;
  // The spot is a copy, so only this control becomes fainter.
  if (!interactable) spot.opacity *= kDisabled;
  PaintPlate(brush, object, spot, ColorOf(widgets.image, Look::kButton), interactable);
}

void PaintSwitch(Brush& brush, const Spot& spot, bool on) {
  const float height = std::min(spot.rect.height, kSwitchHeight), width = height * kSwitchShape;
  const float free = spot.rect.width - width;  // in a wide row, it is at the right end
  // With a height of 44, the switch is 81.4 wide. A width of 300 leaves 218.6 free, more than the
  // switch itself, so it moves to the right end. A width of 120 leaves 38.6, so it is centred with
  // 19.3 on each side.
  const Rect track{spot.rect.x + (free > width ? free : free / 2),
                   spot.rect.y + (spot.rect.height - height) / 2, width, height};
  const float middle = height / 2, knob = height * 0.76f;
  brush.Fill(spot, track, on ? Look::kAccent : Look::kInset, {.radius = middle});
  brush.Fill(spot, track, kRim, {.radius = middle, .border = kRimWidth});
  // The knob's centre stays half a height from the end, so a knob of 33.44 in a track of 44 has
  // 5.28 units around it.
  const Vec2 at{on ? track.Max().x - middle : track.x + middle, track.y + middle};
  brush.Fill(spot, RoundAt(at, knob), on ? Look::kHandle : Look::kFaintText, {.radius = knob / 2});
}

void PaintToggle(Brush& brush, const SceneObject& object, const DrawnWidgets& widgets, Spot spot) {
  const Toggle& toggle = *widgets.toggle;
  if (!toggle.interactable) spot.opacity *= kDisabled;
  // A toggle with an image gets an outline when it is on, so its own colour stays visible. Without
  // an image, one in a group is a plate that changes its colour, and a single one is a switch.
  if (widgets.image) {
    PaintPlate(brush, object, spot, ColorOf(widgets.image, Look::kCard), toggle.interactable);
    if (toggle.IsOn()) {
      brush.Fill(spot, spot.rect, Look::kAccent, {.radius = Look::kCorner, .border = kChosenWidth});
    }
  } else if (toggle.Group()) {
    PaintPlate(brush, object, spot, toggle.IsOn() ? Look::kAccent : Look::kCard, toggle.interactable);
  } else {
    PaintSwitch(brush, spot, toggle.IsOn());
  }
}

void PaintField(Brush& brush, const DrawnWidgets& widgets, Spot spot) {
  const InputField& field = *widgets.field;
  if (!field.interactable) spot.opacity *= kDisabled;
  const bool edited = field.Focused();
  brush.Fill(spot, spot.rect, ColorOf(widgets.image, Look::kInset), {.radius = Look::kCorner});
  // While the field is edited, its rim is twice as wide: 3 units instead of 1.5.
  brush.Fill(spot, spot.rect, edited ? Look::kAccent : kRim,
             {.radius = Look::kCorner, .border = edited ? 2 * kRimWidth : kRimWidth});
}

// A slider that can't be moved shows progress: it has no handle, and its track fills the whole height.
float TrackHeight(const Slider& slider, const Rect& rect) {
  return slider.interactable ? std::min(kTrack, rect.height) : rect.height;
}

void PaintBar(Brush& brush, const Spot& spot, const Rect& rect, const Color& color) {
  // A radius of half the height makes both ends round.
  brush.Fill(spot, rect, color, {.radius = rect.height / 2});
}

// Draws the images that a slider or bar moves. They are on child objects of the control.
bool PaintPartOf(const SceneObject& control, Brush& brush, const Image& image, const Spot& spot) {
  const DrawnWidgets above(control);
  if (above.slider) {
    const Slider& slider = *above.slider;
    if (slider.fill.Get() == &image) {
      const Color color = ColorOf(&image, Look::kAccent);
      PaintBar(brush, spot, Inner(spot.rect, TrackHeight(slider, spot.rect)), color);
      return true;
    }
    if (slider.handle.Get() == &image) {
      // Returns true without drawing, so the hidden handle counts as done.
      if (!slider.interactable) return true;
      const float size = std::min(spot.rect.width, spot.rect.height);
      brush.Fill(spot, RoundAt(spot.rect.Centre() - Vec2(0, 2), size), kShadow,
                 {.radius = size / 2, .softness = kShadowReach / 2});
      brush.Fill(spot, RoundAt(spot.rect.Centre(), size), ColorOf(&image, Look::kHandle),
                 {.radius = size / 2});
      return true;
    }
  }
  // A scroll bar refers to the handle's object, but a slider to the image itself, so the
  // comparisons differ.
  if (above.bar && above.bar->handle.Get() == &image.Owner()) {
    PaintBar(brush, spot, spot.rect, ColorOf(&image, Look::kAccent));
    return true;
  }
  return false;
}

}

DrawnWidgets::DrawnWidgets(const SceneObject& object) {
  const Placement* placement = Placement::Find(object);
  // Without a placement, no widget is collected.
  if (!placement) return;
  // If an object has several widgets of one kind, the last one visited stays.
  EachWidget(*placement, [&](const Widget& widget) {
    switch (KindOf(widget)) {
      case Kind::Image:
        image = static_cast<const Image*>(&widget);
        break;
      case Kind::Text:
        text = static_cast<const Text*>(&widget);
        break;
      case Kind::Button:
        button = static_cast<const Button*>(&widget);
        break;
      case Kind::Toggle:
        toggle = static_cast<const Toggle*>(&widget);
        break;
      case Kind::Field:
        field = static_cast<const InputField*>(&widget);
        break;
      case Kind::Slider:
        slider = static_cast<const Slider*>(&widget);
        break;
      case Kind::Bar:
        bar = static_cast<const ScrollBar*>(&widget);
        break;
      case Kind::None:
        break;
    }
  });
}

bool PaintOwnLook(Brush& brush, const SceneObject& object, const DrawnWidgets& widgets, const Spot& spot) {
  if (widgets.image && widgets.image->sprite) return false;
  // A button or toggle without an image leaves the look to a child that fills it, so that there
  // aren't two plates above each other.
  const bool ownLook = widgets.image || !HasLookBelow(object);
  // For example, an area that catches taps next to a popup.
  const bool isArea = !widgets.image && spot.CoversScreen();
  // The order decides for objects with several controls: one with a button and a toggle is drawn
  // as a button.
  if (widgets.button && ownLook && !isArea) return PaintButton(brush, object, widgets, spot), true;
  if (widgets.toggle && ownLook && !isArea) return PaintToggle(brush, object, widgets, spot), true;
  if (widgets.field) return PaintField(brush, widgets, spot), true;
  if (widgets.slider) {
    const Rect track = Inner(spot.rect, TrackHeight(*widgets.slider, spot.rect));
    return PaintBar(brush, spot, track, ColorOf(widgets.image, Look::kInset)), true;
  }
  if (widgets.bar) return PaintBar(brush, spot, spot.rect, ColorOf(widgets.image, Look::kInset)), true;
  const SceneObject* parent = object.Parent();
  // Only an image that isn't on a control drawn above gets here; it may be the moving part of its
  // parent.
  return widgets.image && parent && PaintPartOf(*parent, brush, *widgets.image, spot);
}

float OpacityByControl(const SceneObject& object) {
  const SceneObject* parent = object.Parent();
  if (!parent) return 1;
  const DrawnWidgets above(*parent);
  // Only the direct parent counts. Sliders are left out, because one that can't be moved shows
  // progress and stays fully visible.
  const bool usable = (!above.button || above.button->interactable) &&
                      (!above.toggle || above.toggle->interactable) &&
                      (!above.field || above.field->interactable);
  return usable ? 1 : kDisabled;
}
