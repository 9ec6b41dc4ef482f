/*
 * Shows state by activating and deactivating scene objects. A button reads its state back from
 * these objects, while the tabs also remember the current one in CurrentTab. Switching tabs goes
 * through Toggle, which ToggleTab wraps in two events. The scroll arrows are worked out again on
 * enabling and whenever the scroll view reports a change, so scrollRect must be set before
 * WhenCreated runs.
 */
#include "game/widgets/navigation.h"

#include "engine/picture/screen.h"
#include "engine/ui/scroll_view.h"

NavButton& NavButton::Build(SceneObject& object) {
  auto& button = object.Add<NavButton>();
  button.enabledState = &object.AddChild("Enabled");
  button.disabledState = &object.AddChild("Disabled");
  button.notification = &object.AddChild("Notification");
  button.disabledState->SetActive(false);
  button.notification->SetActive(false);
  return button;
}

bool NavButton::Enabled() const {
  return enabledState && enabledState->ActiveSelf();
}
void NavButton::SetEnabled(bool enabled) {
  if (enabledState) enabledState->SetActive(enabled);
  if (disabledState) disabledState->SetActive(!enabled);
}
bool NavButton::EnabledNotification() const {
  return notification && notification->ActiveSelf();
}
void NavButton::SetEnabledNotification(bool enabled) {
  if (notification) notification->SetActive(enabled);
}

void TabsController::ToggleFirst() {
  const auto& tabs = Owner().Children();
  // A lone tab is left as it is, and CurrentTab isn't set.
  if (tabs.size() < 2) return;
  if (tabs.front()->ActiveSelf()) {
    CurrentTab = tabs.front();
  } else {
    ToggleTab(*tabs.front());
  }
}

void TabsController::ToggleTab(SceneObject& tab) {
  const auto& tabs = Owner().Children();
  const auto left =
      std::find_if(tabs.begin(), tabs.end(), [](const SceneObject* one) { return one->ActiveSelf(); });
  // Raised before the switch, while the old tab is still active. Skipped if no tab is active.
  if (left != tabs.end()) OnTabToggleStarted.Raise(*left);
  Toggle(tab);
  OnTabToggleEnded.Raise(&tab);
}

void TabsController::Toggle(SceneObject& tab) {
  if (!tab.ActiveSelf()) KeepPicture();  // until the tab's pictures are ready
  // Set before the tabs are activated, so code that runs on activation already sees the new one.
  CurrentTab = &tab;
  const auto tabs = Owner().Children();  // a copy, because a tab may change them when activated
  for (SceneObject* one : tabs) one->SetActive(one == &tab);
}

void ScrollArrows::WhenCreated() {
  scrollRect->OnChanged.Add(this, &ScrollArrows::UpdateArrows);
}

void ScrollArrows::WhenEnabled() {
  if (horizontal) {
    scrollRect->SetHorizontalPosition(0);
  } else {
    scrollRect->SetVerticalPosition(1);
  }
  UpdateArrows();
}

void ScrollArrows::UpdateArrows() {
  constexpr float kStart = 0.01f, kEnd = 0.99f;  // positions this close to an end count as the end
  if (!arrow1 || !arrow2) return;
  const Vec2 hidden = scrollRect->HiddenSize();
  // A list with enough elements still shows no arrows if nothing of it is hidden.
  const bool isLong = std::ssize(scrollRect->content->Children()) >= visibleElements &&
                      (horizontal ? hidden.x : hidden.y) > 0;
  const float position = horizontal ? scrollRect->HorizontalPosition() : scrollRect->VerticalPosition();
  const bool hasLess = position > kStart, hasMore = position < kEnd;
  // For example, a long vertical list at its top has position 1: hasMore is false and hasLess is
  // true, so only arrow2 shows.
  arrow1->SetActive(isLong && (horizontal ? hasLess : hasMore));  // position 1 is the top of a vertical list
  arrow2->SetActive(isLong && (horizontal ? hasMore : hasLess));
}
