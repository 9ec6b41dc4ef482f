/*
 * Adds up the heights of the active rows from the top and toggles each row's first child,
 * depending on whether the row overlaps the view extended by half its height at both ends.
 */
#include "game/menu/parts/sleeping_rows.h"

#include "engine/ui/scroll_view.h"

void SleepingRows::AfterFrame() {
  const auto& view = *Get<ScrollView>();
  const float height = view.Rect().Size().y, more = height / 2;
  // Position 1 is the top: with 600 hidden, position 0.75 gives a start of 150.
  const float start = (1 - view.VerticalPosition()) * view.HiddenSize().y;
  const float spacing = view.content->Get<Layout>()->spacing;
  float top = 0;
  for (SceneObject* row : view.content->Children()) {
    if (!row->ActiveSelf()) continue;
    const float bottom = top + PlaceOf(*row).size.y;
    row->Children().front()->SetActive(bottom > start - more && top < start + height + more);
    top = bottom + spacing;
  }
}
