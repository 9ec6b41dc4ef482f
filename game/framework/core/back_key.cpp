#include "game/framework/core/back_key.h"

#include "engine/input/input.h"
#include "engine/picture/screen.h"
#include "engine/ui/input_field.h"
#include "game/framework/core/popup_manager.h"
#include "services/panels/panel.h"

// Seconds after a press in which the next one is hasty. Presses every 0.4 s must all count, and frames can
// bring them a little closer together.
static constexpr float kHaste = 0.38f;

static bool IsPage(const Component* upper) {
  return !dynamic_cast<const Panel*>(upper) && !dynamic_cast<const PopupView*>(upper);
}

static bool IsNew(const Component& popup) {
  const auto* deliberate = popup.Get<Deliberate>();
  return deliberate && deliberate->IsNew();
}

void BackKey::AfterFrame() {
  std::erase_if(takers_, [](const Taker& taker) { return taker.IsDisabled(); });
  if (!Input::Pressed(Key::Escape) || InputField::TakesKeys()) return;
  const Taker upper = Upper();
  // Quick presses may lead back through several pages, but don't close what has appeared since the first one.
  const bool isNewer = !IsPage(upper.page.Get()) && upper.since > reached_;
  if (isNewer && (!presses_.HasEnded() || IsNew(*upper.page))) return presses_.Prolong();
  presses_.Begin(kHaste), reached_ = upper.since;
  if (!upper.page) return;
  Guarded(upper.page.Get(), upper.back);
  KeepPicture();  // what appears instead, such as the next popup, only comes in the next frame
}

BackKey::Taker BackKey::Upper() const {
  if (Panel* panel = Panel::Top()) return {panel, panel->Awakening(), [panel] { panel->Decline(); }};
  const auto height = [](const Taker& taker) { return std::pair(!IsPage(taker.page.Get()), taker.since); };
  const auto upper = std::ranges::max_element(takers_, {}, height);
  return upper == takers_.end() ? Taker() : *upper;
}
