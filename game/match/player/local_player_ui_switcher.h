// Shows and hides objects when the local player spawns and dies.
#pragma once

#include "engine/scene/scene_object.h"

class Widget;

class LocalPlayerUISwitcher : public Component {
 public:
  std::vector<Ref<Widget>> controllers;           // touch controls, which only work while the player is alive
  std::vector<Ref<SceneObject>> gameObjects;      // only shown while the player is alive
  std::vector<Ref<SceneObject>> disabledObjects;  // hidden both when the player spawns and when they die

  void ToggleObjects(bool value);
  void OnLocalPlayerSpawn(const std::string& team);
  void OnLocalPlayerDeath();

 protected:
  void WhenEnabled() override;
};
