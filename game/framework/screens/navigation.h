// How the player gets from page to page: arrow buttons, tabs, and the hints that a list goes on.
#pragma once

#include "engine/ui/button.h"

class ScrollView;

// A button with a dot for news behind it.
class NavButton : public Button {
 public:
  Ref<SceneObject> enabledState, disabledState, notification;

  static NavButton& Build(SceneObject& object);  // with three empty objects

  // Its look alone: one that looks disabled can still be pressed, and may tell why it leads nowhere.
  bool Enabled() const;
  void SetEnabled(bool enabled);
  bool EnabledNotification() const;
  void SetEnabledNotification(bool enabled);
};

// The tabs are the children of its object.
class TabsController : public Component {
 public:
  Event<Ref<SceneObject>> OnTabToggleStarted;  // the tab that is left
  Event<Ref<SceneObject>> OnTabToggleEnded;    // the new one
  Ref<SceneObject> CurrentTab;

  void ToggleFirst();
  void ToggleTab(SceneObject& tab);
  void Toggle(SceneObject& tab);  // without events
};

class ScrollArrows : public Component {
 public:
  Ref<ScrollView> scrollRect;
  Ref<SceneObject> arrow1, arrow2;  // to the start and to the end
  bool horizontal = false;
  int visibleElements = 5;  // shorter lists need no arrows

  void UpdateArrows();

 protected:
  void WhenCreated() override;
  void WhenEnabled() override;  // scrolls to the start
};
