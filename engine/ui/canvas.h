// What carries a tree of widgets, and the screen below it.
#pragma once

#include "engine/ui/widget.h"

namespace Screen {

Vec2 Size();  // in pixels; 1920 x 1080 until a window says otherwise
void SetSize(Vec2 pixels);
void KeepAwake(bool keep);  // forbids the device to sleep
bool KeptAwake();

}

// Fills the screen. Only what stands below an active canvas is shown and can be touched; a canvas below
// another one is a plain part of it.
class Canvas : public Widget {
 public:
  Canvas();

  int order = 0;              // higher ones cover lower ones
  float planeDistance = 100;  // from the camera, for things that stand between two canvases

  // Pixels per unit.
  void SetScale(float factor);                // a fixed one; 1 at first
  void SetReference(Vec2 size);               // the screen counts as at least this wide and high
  void SetReference(Vec2 size, float match);  // it counts as this large: by width (0) to height (1)
  float Scale() const;
  bool HasReference() const { return reference_.y > 0; }  // also behind a fixed scale set later
  Vec2 Reference() const { return reference_; }

  static bool Below(const Canvas* a, const Canvas* b) {  // of the same order, the later made covers the other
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
