// Navigation between pages: arrow buttons, tabs, and arrows that show where a list continues.
#pragma once

#include "engine/ui/button.h"

class ScrollView;

// A button with an optional dot that announces news.
class NavButton : public Button {
 public:
  Ref<SceneObject> enabledState, disabledState, notification;

  static NavButton& Build(SceneObject& object);  // adds an empty object for each member above

  // Changes only the look. A button that looks disabled can still be pressed, for example to say why it is.
  bool Enabled() const;
  void SetEnabled(bool enabled);
  bool EnabledNotification() const;
  void SetEnabledNotification(bool enabled);
};

// Shows one tab at a time. The tabs are the children of its object.
class TabsController : public Component {
 public:
  Event<Ref<SceneObject>> OnTabToggleStarted;  // the tab being left
  Event<Ref<SceneObject>> OnTabToggleEnded;    // the new one
  Ref<SceneObject> CurrentTab;

  void ToggleFirst();
  void ToggleTab(SceneObject& tab);
  void Toggle(SceneObject& tab);  // like ToggleTab, but raises no events
};

class ScrollArrows : public Component {
 public:
  Ref<ScrollView> scrollRect;
  Ref<SceneObject> arrow1, arrow2;  // point to the start and to the end
  bool horizontal = false;
  int visibleElements = 5;  // shorter lists show no arrows

  void UpdateArrows();

 protected:
  void WhenCreated() override;
  void WhenEnabled() override;  // scrolls to the start
};
