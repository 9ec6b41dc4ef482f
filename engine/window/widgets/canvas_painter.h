// Draws everything that engine/ui shows, from back to front.
#pragma once

#include "engine/ui/shown.h"
#include "engine/window/widgets/sprites.h"
#include "engine/window/widgets/text_painter.h"
#include "engine/window/widgets/widget_looks.h"

class CanvasPainter {
 public:
  void Paint(Vec2 screen);                                     // into the bound framebuffer of this size
  bool LacksPictures() const { return sprites_.LacksSome(); }  // true if the last call had to leave some out

 private:
  void PaintObject(const ShownObject& shown);
  void PaintImage(const Image& image, Spot spot);
  void PaintPicture(const Image& image, const Spot& spot, float turn);
  void FadeColors(const Spot& spot, float grey);
  void PaintText(const Text& text, Spot spot);
  void PaintTyped(const Text& text, const InputField& field, Spot spot);
  void PaintCaret(const LaidText& text, const Spot& spot, bool fromRight);
  void PaintSelection(const LaidText& text, const Spot& spot, bool fromRight);
  void PaintModelsBelow(const ShownObject& shown, const Spot& spot);
  void PaintPointer(Vec2 screen);
  void PaintLabels(Vec2 screen, bool boxed);

  Atlas atlas_;
  Quads quads_;
  Brush brush_{quads_};
  Sprites sprites_{atlas_};
  TextPainter texts_{atlas_, quads_};
  GpuTexture behind_;  // a copy of the screen, for FadeColors
};
