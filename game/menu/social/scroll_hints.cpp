#include "game/menu/social/scroll_hints.h"

#include "engine/ui/scroll_view.h"

void ScrollHints::WhenEnabled() {
  scrollRect->OnChanged.Hear(this, &ScrollHints::OnScrollChanged);
  OnScrollChanged();
}

void ScrollHints::OnScrollChanged() {
  constexpr float kStart = 0.99f, kEnd = 0.01f;
  const bool isLong = scrollRect->HiddenSize().y >= 1;
  upArrow->SetActive(isLong && scrollRect->VerticalPosition() < kStart);
  downArrow->SetActive(isLong && scrollRect->VerticalPosition() > kEnd);
}
