// The way back: Escape, a phone's back key, B and Start of a gamepad. Of all that take it, only one hears of
// a press: a panel of the services, else the popup that was shown last, else the page that woke last.
#pragma once

#include "game/framework/core/singletons.h"

class BackKey : public DontDestroyMonoSingleton<BackKey> {
 public:
  // Each time that the page wakes; until it sleeps.
  template <class Page>
  static void Take(Page* page, void (Page::*back)()) {
    Instance()->takers_.push_back({page, page->Awakening(), [page, back] { (page->*back)(); }});
  }

 protected:
  void AfterFrame() override;

 private:
  struct Taker {
    Ref<Component> page;
    std::uint64_t since;
    std::function<void()> back;
    bool Sleeps() const { return !page || page->Awakening() != since; }
  };
  std::vector<Taker> takers_;
};
