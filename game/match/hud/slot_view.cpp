#include "game/match/hud/slot_view.h"

#include "engine/base/text.h"
#include "engine/ui/text.h"
#include "game/match/event_handler.h"

namespace {
constexpr int kMostShown = 99;
}

void SlotView::WhenEnabled() {
  Listen(true);
}
void SlotView::WhenDisabled() {
  if (!Owner().ActiveSelf()) Listen(false);  // if only a parent is hidden, the counter still receives events
}

void SlotView::Listen(bool listen) {
  if (listen == isSubscribedOnUpdateSlot) return;
  isSubscribedOnUpdateSlot = listen;
  if (listen) {
    kv_EventHandler::OnUpdateSlot.Add(this, &SlotView::OnUpdateSlot);
  } else {
    kv_EventHandler::OnUpdateSlot.Remove(this, &SlotView::OnUpdateSlot);
  }
}

// While the pause hides the HUD, showing or hiding a state doesn't call WhenEnabled or WhenDisabled. So this
// also updates the subscription: only the counter of the current state may receive events.
void SlotView::OnUpdateSlot(const std::string& name, int value) {
  if (value < 0) Owner().SetActive(false);
  Listen(Owner().ActiveSelf());
  if (!Owner().ActiveSelf() || name != slotName || !labelValue) return;
  currentValue = value;
  labelValue->text = ToText(std::min(value, kMostShown));
  if (!enableState || !disableState) return;

  const bool any = value > 0;
  enableState->SetActive(any);
  disableState->SetActive(!any);
  if (any && &Owner() == disableState.Get()) HandOver(*enableState, name, value);
  if (!any && &Owner() == enableState.Get()) HandOver(*disableState, name, value);
}

void SlotView::HandOver(SceneObject& look, const std::string& name, int value) {
  if (auto* twin = look.GetBelow<SlotView>(true)) twin->OnUpdateSlot(name, value);
}
