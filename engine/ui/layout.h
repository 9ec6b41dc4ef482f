// Places and sizes that follow from the children or the text. They are settled once a frame, after all game
// code and before drawing: whoever waits one frame finds them done.
#pragma once

#include "engine/ui/widget.h"

// A widget with work to do in each frame while it is active.
class SettledWidget : public Widget {
 protected:
  explicit SettledWidget(bool catchesPointer) : Widget(catchesPointer) {}
  void WhenEnabled() override;
  void WhenDisabled() override;

 private:
  friend class WidgetFrame;
  virtual void Settle() = 0;  // before drawing, inner widgets first
  virtual void Move() {}      // with the animators
};

// Children keep their order and their own sizes; hidden, ending and left-out ones are passed over. They are
// anchored at the upper left corner by their own pivots.
class Layout : public SettledWidget {
 public:
  float spacing = 0;
  Insets insets;
  virtual Vec2 ContentSize() const = 0;  // of the children, with spacing and insets

 protected:
  Layout() : SettledWidget(false) {}
  void PlaceAlong(int axis);  // 0: x, 1: y
  Vec2 SizeAlong(int axis) const;
};

class Row : public Layout {
 public:
  Vec2 ContentSize() const override { return SizeAlong(0); }

 private:
  void Settle() override { PlaceAlong(0); }
};

class Column : public Layout {
 public:
  Vec2 ContentSize() const override { return SizeAlong(1); }

 private:
  void Settle() override { PlaceAlong(1); }
};

// Gives its object the size of the row, column or text on it.
class FitToContent : public SettledWidget {
 public:
  FitToContent() : SettledWidget(false) {}
  bool width = true, height = true;

 private:
  void Settle() override;
};

// Leaves its object out of the row or column above it.
class LayoutElement : public Widget {
 public:
  LayoutElement() : Widget(false) {}
  bool leftOut = true;
};
