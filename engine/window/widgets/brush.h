// Draws simple shapes and pictures in a widget's own space.
#pragma once

#include "engine/ui/place.h"
#include "engine/window/widgets/quads.h"

// Where and how something is drawn.
struct Spot {
  ScreenSpace space;
  Rect rect;  // in units of the space
  Rect clip;  // in pixels
  float opacity = 1;

  bool CoversScreen() const;
};

class Brush {
 public:
  explicit Brush(Quads& quads) : quads_(quads) {}

  // Sizes are in units of the spot's space.
  struct Shape {
    float radius = 0;
    float border = 0;    // width of the outline; 0: filled
    float softness = 0;  // width of a soft edge, in addition to the pixel that keeps all edges smooth
    float turn = 1;      // the visible share, clockwise from the top
  };
  void Fill(const Spot& spot, const Rect& rect, const Color& color, const Shape& shape) {
    Fill(spot, rect, color, color, shape);
  }
  void Fill(const Spot& spot, const Rect& rect, const Color& top, const Color& bottom, const Shape& shape);

  // Stretch the picture, except for its frame.
  void Stretch(const Spot& spot, const Rect& rect, const AtlasPlace& picture, const Color& tint, float turn);
  void Stretch(const Spot& spot, const Rect& rect, const GpuTexture& picture, bool isOpaque,
               const Color& tint, float turn);

 private:
  static Quad QuadOf(const Spot& spot, const Rect& rect, const Color& top, const Color& bottom);
  Quads& quads_;
};
