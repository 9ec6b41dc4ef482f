/*
 * Shows an arrow for each direction in which the list continues, and moves it by whole pages.
 */
#include "game/menu/social/scroll_hints.h"

#include "engine/ui/scroll_view.h"

void ScrollHints::WhenEnabled() {
  scrollRect->OnChanged.Hear(this, &ScrollHints::OnScrollChanged);
  OnScrollChanged();
}

void ScrollHints::Turn(int pages) {
  // With a content of 1000 and 600 hidden, a page is 400 and moves the position by 400 / 600,
  // about 0.67. The minimum of 1 avoids a division by zero.
  const float hidden = scrollRect->HiddenSize().y, page = scrollRect->ContentSize().y - hidden;
  const float way = static_cast<float>(pages) * page / std::max(hidden, 1.0f);
  scrollRect->SetVerticalPosition(Clamp01(scrollRect->VerticalPosition() + way));
}

void ScrollHints::OnScrollChanged() {
  constexpr float kStart = 0.99f, kEnd = 0.01f;
  const bool isLong = scrollRect->HiddenSize().y >= 1;
  upArrow->SetActive(isLong && scrollRect->VerticalPosition() < kStart);
  downArrow->SetActive(isLong && scrollRect->VerticalPosition() > kEnd);
}
