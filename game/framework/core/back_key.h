// Handles the back key: Escape, a phone's back key, or B and Start on a gamepad. Each press reaches only one
// handler: an open service panel if there is one, else the popup that was opened last, else the page that was
// enabled last. Presses in quick succession don't close a popup or panel that has only appeared since the
// first one. Popups that appear by themselves are marked as Deliberate, and ignore the key at first.
#pragma once

#include "engine/ui/deliberate.h"
#include "game/framework/core/singletons.h"

class BackKey : public DontDestroyMonoSingleton<BackKey> {
 public:
  // Call this each time the page is enabled. The handler is removed when the page is disabled.
  template <class Page>
  static void Take(Page* page, void (Page::*back)()) {
    Instance()->takers_.push_back({page, page->Awakening(), [page, back] { (page->*back)(); }});
  }

 protected:
  void AfterFrame() override;

 private:
  struct Taker {
    Ref<Component> page;
    std::uint64_t since = 0;
    std::function<void()> back;
    bool IsDisabled() const { return !page || page->Awakening() != since; }
  };
  Taker Upper() const;  // empty if there is nothing to go back from

  std::vector<Taker> takers_;
  PressSeries presses_;
  std::uint64_t reached_ = 0;  // when the target of the first of them was enabled
};
