// The canvas, which contains a tree of widgets, and the screen below it.
#pragma once

#include "engine/ui/widget.h"

namespace Screen {

Vec2 Size();  // in pixels; 1920 x 1080 unless a window sets it
void SetSize(Vec2 pixels);
void KeepAwake(bool keep);  // prevents the device from going to sleep
bool KeptAwake();

}

// Fills the screen. Widgets are only shown below an active canvas, and can only be touched there. A canvas
// below another one is just a part of it.
class Canvas : public Widget {
 public:
  Canvas();

  int order = 0;              // canvases with a higher order cover the others
  float planeDistance = 100;  // distance from the camera, so that objects can be placed between two canvases

  // The scale is in pixels per unit.
  void SetScale(float factor);                // a fixed scale; 1 by default
  void SetReference(Vec2 size);               // the screen is at least this many units wide and high
  void SetReference(Vec2 size, float match);  // the screen is this wide (match: 0) or this high (1) in units
  float Scale() const;
  bool HasReference() const { return reference_.y > 0; }  // also true if a fixed scale was set later
  Vec2 Reference() const { return reference_; }

  // With the same order, newer canvases cover older ones.
  static bool Below(const Canvas* a, const Canvas* b) {
    return std::tie(a->order, a->number_) < std::tie(b->order, b->number_);
  }

  Vec2 ToUnits(Vec2 pixels) const { return pixels / Scale(); }
  Vec2 ToPixels(Vec2 units) const { return units * Scale(); }

 private:
  void WhenEnabled() override;
  void WhenDisabled() override;
  int number_;
  float factor_ = 1;
  std::optional<float> match_;
  Vec2 reference_{0};
  bool byReference_ = false;
};
