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
  std::shared_ptr<Font> font;  // none: the standard font
  float size = 32;
  Anchor alignment = Anchor::Center;
  bool rich = true;    // marks count, see rich_text.h
  bool wraps = false;  // lines break at the widget's width
  Color shadow = Color::Clear;

  Vec2 PreferredSize() const;
  std::vector<TextRun> Runs() const;  // what to draw

  // Measures a text whose lines may be `widest` units wide. The window puts in the true measure; without one
  // a character is half its size wide and a line 1.2 times its size high.
  using Measure = std::function<Vec2(const Text& text, float widest)>;
  static void SetMeasure(Measure measure);

 private:
  struct Measured {  // what the last measure was taken of: layouts ask again in each frame
    std::string text;
    std::shared_ptr<Font> font;
    float size = 0, widest = 0;
    bool rich = false;
    int measure = 0;
  };
  mutable Measured measured_;
  mutable Vec2 preferred_{0};
};
