// A window onto content that is larger than itself.
//
//   auto& row = view.scrollRect->MakeRow(24);   // then add tiles below view.scrollRect->content
#pragma once

#include "engine/ui/layout.h"

class ScrollView : public SettledWidget {
 public:
  ScrollView();  // with an empty content, masked, that scrolls vertically

  Ref<SceneObject> content;
  Vec2 velocity{0};  // of the content, in units a second; falls to 13.5 % each second
  bool inertia = true;
  Event<Ref<ScrollView>> OnChanged;  // the position or the content's size; also when code changes them

  Row& MakeRow(float spacing = 0, Insets insets = {});        // scrolls horizontally; grows with its children
  Column& MakeColumn(float spacing = 0, Insets insets = {});  // scrolls vertically; grows with its children
  void SetDirections(bool horizontal, bool vertical);
  bool Horizontal() const { return horizontal_; }
  bool Vertical() const { return vertical_; }

  // Content that fits stays at the start. Positions can be written while the view is disabled.
  float HorizontalPosition() const { return Position().x; }  // 0 left, 1 right
  float VerticalPosition() const { return Position().y; }    // 1 top, 0 bottom
  Vec2 Position() const;
  void SetHorizontalPosition(float position) { SetPosition({position, Position().y}); }
  void SetVerticalPosition(float position) { SetPosition({Position().x, position}); }
  void SetPosition(Vec2 position);

  void Reveal(const SceneObject& inner);  // moves the content just as far as it takes to see all of it

  Vec2 ContentSize() const;
  Vec2 HiddenSize() const;  // by how much the content is larger than the view

 protected:
  bool Listens(Gesture gesture) const override;
  void WhenGrasped() override { velocity = {0, 0}; }
  void WhenDragStarted(const PointerEvent& event) override;
  void WhenDragged(const PointerEvent& event) override;
  void WhenDragEnded(const PointerEvent& event) override;

 private:
  void WhenDisabled() override;
  void Move() override;
  void Settle() override;
  ::Rect ContentRect() const;  // in the view's own space
  void FollowWheel();
  void MoveContent(Vec2 units);  // as far as it goes
  void TellChange();

  bool horizontal_ = false, vertical_ = true, dragged_ = false;
  Vec2 dragMovement_{0};                   // in this frame, in units
  Vec2 toldPosition_{0, 1}, toldSize_{0};  // what the last OnChanged spoke of
};
