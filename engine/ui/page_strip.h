// Divides the content of a scroll view into pages: it always stops at the start of a page.
#pragma once

#include "engine/ui/scroll_view.h"

class PageStrip : public UpdatedWidget {
 public:
  PageStrip();  // uses the object's scroll view, or adds one; its content becomes a row

  int itemsVisible = 1;

  bool Ready() const { return Started(); }
  int PageCount() const;     // without hidden and destroyed pages
  int CurrentIndex() const;  // 0 if there are none
  SceneObject* CurrentPage() const;

  void Next() { GoTo(CurrentIndex() + 1); }
  void GoTo(int index);                // scrolls there; an index beyond the ends means the first or last page
  void AddPage(SceneObject& page);     // adds it at the end; also works while hidden
  void RemovePage(SceneObject& page);  // also destroys it

 protected:
  void WhenDragStarted(const PointerEvent& event) override;
  void WhenDragEnded(const PointerEvent& event) override;

 private:
  auto Pages() const;
  float PositionOf(int index) const;
  float PagesPassed() const;
  void FollowWheel();
  void Move() override;
  void UpdateLayout() override {}
  Ref<ScrollView> scroll_;
  int current_ = 0;
  bool dragged_ = false;
};
