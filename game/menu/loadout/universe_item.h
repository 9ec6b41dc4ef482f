// The button of one universe. The player has one loadout for each universe.
#pragma once

#include "engine/scene/scene_object.h"

class Text;
class ToggleButton;

class UniverseItem : public Component {
 public:
  std::string universeName;  // such as "KESTRUN"
  // Marks a universe with items that are new, can be built or can be upgraded; only set in the menu.
  Ref<SceneObject> notification;
  Ref<Text> notificationCount;
  std::function<void(int loadoutID, const std::string& universeName)> OnClickEvent;

  // If `ready` is true, selects the button, which also calls OnClickEvent.
  void UpdateView(int id, bool ready);

 protected:
  void WhenCreated() override;
  void WhenEnabled() override;

 private:
  void UpdateNotification();
  void ToggleSelected();
  void OnToggleButtonClick(bool isOn, Ref<SceneObject> activeObject);

  Ref<ToggleButton> toggleButton;
  int loadoutID = -1;
  bool selectedItem = false;
};
