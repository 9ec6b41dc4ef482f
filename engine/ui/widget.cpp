/*
 * Enters each new widget in its object's placement and derives the gestures it listens to from the
 * events that have handlers.
 */
#include "engine/ui/widget.h"

#include "engine/ui/placement.h"
#include "engine/ui/widget_frame.h"

Widget::Widget(bool catchesPointer) : place(PlaceOf(Owner())), catchesPointer(catchesPointer) {
  WidgetFrame::Join();
  Placement::Of(Owner()).widgets.emplace_back(this);
}

bool Widget::Listens(Gesture gesture) const {
  switch (gesture) {
    case Gesture::Hover:
      return !OnEnter.Empty() || !OnLeave.Empty();
    case Gesture::Press:
      // A handler for OnTapped alone is enough, since a tap begins with a press.
      return !OnDown.Empty() || !OnUp.Empty() || !OnTapped.Empty();
    case Gesture::Drag:
      return !OnDragStarted.Empty() || !OnDragged.Empty() || !OnDragEnded.Empty();
  }
  return false;
}
