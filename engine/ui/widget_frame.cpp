/*
 * Hooks pointers, motion and layout into the frame once, and keeps the list of enabled widgets
 * that the last two work through. Widgets append themselves when enabled and blank their entry
 * when disabled. MoveAll() removes the blanks, while UpdateLayouts() skips them.
 */
#include "engine/ui/widget_frame.h"

#include "engine/scene/frame.h"
#include "engine/ui/pointer_events.h"

void WidgetFrame::Join() {
  static const bool joined = [] {
    Frame::AtPointer(PointerEvents::Run);
    Frame::AtWidgetMotion(MoveAll);
    Frame::AtLayout(UpdateLayouts);
    return true;
  }();
  (void)joined;
}

std::vector<Ref<UpdatedWidget>>& WidgetFrame::Active() {
  static std::vector<Ref<UpdatedWidget>> active;
  return active;
}

// Animations and game code may show and hide widgets during the loop. New ones are included. Hidden ones
// leave gaps, which are closed afterwards.
void WidgetFrame::MoveAll() {
  auto& active = Active();
  // Uses an index, because a widget enabled during the loop may make the vector reallocate.
  for (std::size_t i = 0; i < active.size(); ++i) {
    UpdatedWidget* widget = active[i].Get();
    if (widget) Guarded(widget, [&] { widget->Move(); });
  }
  std::erase(active, nullptr);
}

void WidgetFrame::UpdateLayouts() {
  struct Entry {
    int depth;
    Ref<UpdatedWidget> widget;
  };
  static std::vector<Entry> order;
  order.clear();
  for (const Ref<UpdatedWidget>& widget : Active()) {
    if (!widget) continue;
    int depth = 0;
    for (const SceneObject* above = widget->Owner().Parent(); above; above = above->Parent()) ++depth;
    order.push_back({depth, widget});
  }
  // Deepest first, so that a parent's layout can build on what its children's layouts have just
  // set.
  std::sort(order.begin(), order.end(), [](const Entry& a, const Entry& b) { return a.depth > b.depth; });
  for (const Entry& entry : order) {
    UpdatedWidget* widget = entry.widget.Get();
    // Checked again, because an earlier layout may have disabled this widget.
    if (widget && widget->ActiveAndEnabled()) Guarded(widget, [&] { widget->UpdateLayout(); });
  }
}

void UpdatedWidget::WhenEnabled() {
  WidgetFrame::Active().emplace_back(this);
}
void UpdatedWidget::WhenDisabled() {
  auto& active = WidgetFrame::Active();
  const auto found = std::find(active.begin(), active.end(), Ref<UpdatedWidget>(this));
  // Erasing the entry would shift the later ones, and a running MoveAll() would skip a widget.
  if (found != active.end()) *found = nullptr;
}
