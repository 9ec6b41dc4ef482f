// Turns a scroll view's content into pages: it always comes to rest at the start of one.
#pragma once

#include "engine/ui/scroll_view.h"

class PageStrip : public SettledWidget {
 public:
  PageStrip();  // beside the scroll view, which is made when missing; its content becomes a row

  int itemsVisible = 1;

  bool Ready() const { return Started(); }
  int PageCount() const;     // without hidden and ending ones
  int CurrentIndex() const;  // 0 without pages
  SceneObject* CurrentPage() const;

  void Next() { GoTo(CurrentIndex() + 1); }
  void GoTo(int index);                // glides there; beyond the ends it goes to the last or first one
  void AddPage(SceneObject& page);     // as the last one; also while hidden
  void RemovePage(SceneObject& page);  // and destroys it

 protected:
  void WhenDragStarted(const PointerEvent& event) override;
  void WhenDragEnded(const PointerEvent& event) override;

 private:
  auto Pages() const;
  float PositionOf(int index) const;
  float PagesPassed() const;
  void FollowWheel();
  void Move() override;
  void Settle() override {}
  Ref<ScrollView> scroll_;
  int current_ = 0;
  bool dragged_ = false;
};
