// A view of content that is larger than itself.
//
//   auto& row = view.scrollRect->MakeRow(24);   // then add tiles below view.scrollRect->content
#pragma once

#include "engine/ui/layout.h"

class ScrollView : public UpdatedWidget {
 public:
  ScrollView();  // scrolls vertically; with empty content and a mask

  Ref<SceneObject> content;
  Vec2 velocity{0};  // of the content, in units per second; drops to 13.5% within a second
  bool inertia = true;
  bool followsWheel = true;          // scrolls when the mouse wheel turns
  Event<Ref<ScrollView>> OnChanged;  // the content's position or size has changed, possibly by code

  Row& MakeRow(float spacing = 0, Insets insets = {});        // scrolls horizontally; grows with its children
  Column& MakeColumn(float spacing = 0, Insets insets = {});  // scrolls vertically; grows with its children
  void SetDirections(bool horizontal, bool vertical);
  bool Horizontal() const { return horizontal_; }
  bool Vertical() const { return vertical_; }

  // Content that fits into the view stays at the start. Positions can also be set while the view is disabled.
  float HorizontalPosition() const { return Position().x; }  // 0 left, 1 right
  float VerticalPosition() const { return Position().y; }    // 1 top, 0 bottom
  Vec2 Position() const;
  void SetHorizontalPosition(float position) { SetPosition({position, Position().y}); }
  void SetVerticalPosition(float position) { SetPosition({Position().x, position}); }
  void SetPosition(Vec2 position);

  void Reveal(const SceneObject& inner);  // scrolls just far enough to show all of it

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
  void UpdateLayout() override;
  ::Rect ContentRect() const;  // in the view's own space
  void FollowWheel();
  void MoveContent(Vec2 units);  // scrolls, but not beyond the ends of the content
  void TellChange();

  bool horizontal_ = false, vertical_ = true, dragged_ = false;
  Vec2 dragMovement_{0};                   // in this frame, in units
  Vec2 toldPosition_{0, 1}, toldSize_{0};  // the values when OnChanged was last raised
};
