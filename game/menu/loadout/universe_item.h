// The entry of one universe among those that the player has a loadout for.
#pragma once

#include "engine/scene/scene_object.h"

class Text;
class ToggleButton;

class UniverseItem : public Component {
 public:
  std::string universeName;       // "KESTRUN"
  Ref<SceneObject> notification;  // things of this universe want his attention; the hub alone says so
  Ref<Text> notificationCount;
  std::function<void(int loadoutID, const std::string& universeName)> OnClickEvent;

  void UpdateView(int id, bool ready);  // a chosen entry is pressed by this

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
