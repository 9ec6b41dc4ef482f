// Layouts, whose positions and sizes depend on their children or texts. They are updated once per frame,
// after all game code and before drawing. Code that needs the results has to wait for one frame.
#pragma once

#include "engine/ui/widget.h"

// A widget that has work to do in each frame while it is active.
class UpdatedWidget : public Widget {
 protected:
  explicit UpdatedWidget(bool catchesPointer) : Widget(catchesPointer) {}
  void WhenEnabled() override;
  void WhenDisabled() override;

 private:
  friend class WidgetFrame;
  virtual void UpdateLayout() = 0;  // called before drawing; inner widgets first
  virtual void Move() {}            // called when widgets are animated
};

// Children keep their order and size. Hidden, destroyed and left-out children are skipped. The others are
// anchored to the upper left corner by their own pivots.
class Layout : public UpdatedWidget {
 public:
  float spacing = 0;
  Insets insets;
  virtual Vec2 ContentSize() const = 0;  // of the children, including spacing and insets

 protected:
  Layout() : UpdatedWidget(false) {}
  void PlaceAlong(int axis);  // 0: x, 1: y
  Vec2 SizeAlong(int axis) const;
};

class Row : public Layout {
 public:
  Vec2 ContentSize() const override { return SizeAlong(0); }

 private:
  void UpdateLayout() override { PlaceAlong(0); }
};

class Column : public Layout {
 public:
  Vec2 ContentSize() const override { return SizeAlong(1); }

 private:
  void UpdateLayout() override { PlaceAlong(1); }
};

// Gives its object the size of the row, column or text on the same object.
class FitToContent : public UpdatedWidget {
 public:
  FitToContent() : UpdatedWidget(false) {}
  bool width = true, height = true;

 private:
  void UpdateLayout() override;
};

// Excludes its object from the row or column that contains it.
class LayoutElement : public Widget {
 public:
  LayoutElement() : Widget(false) {}
  bool leftOut = true;
};
