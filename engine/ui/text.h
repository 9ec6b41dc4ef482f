// A text on the screen.
#pragma once

#include "engine/ui/rich_text.h"
#include "engine/ui/widget.h"

class Font;

class Text : public Widget {
 public:
  Text() : Widget(false) {}

  std::string text;
  Color color;
  std::shared_ptr<Font> font;  // null: the standard font
  float size = 32;
  Anchor alignment = Anchor::Center;
  bool rich = true;    // uses markup, see rich_text.h
  bool wraps = false;  // breaks lines at the widget's width
  Color shadow = Color::Clear;

  Vec2 PreferredSize() const;
  std::vector<TextRun> Runs() const;  // the parts to draw, each in one style

  // Measures a text whose lines can be up to `widest` units wide. The window provides an exact function.
  // Without one, a character is half as wide as the text's size, and a line is 1.2 times as high.
  using Measure = std::function<Vec2(const Text& text, float widest)>;
  static void SetMeasure(Measure measure);

 private:
  struct Measured {  // the input of the last measurement, because layouts call this in every frame
    std::string text;
    std::shared_ptr<Font> font;
    float size = 0, widest = 0;
    bool rich = false;
    int measure = 0;
  };
  mutable Measured measured_;
  mutable Vec2 preferred_{0};
};
