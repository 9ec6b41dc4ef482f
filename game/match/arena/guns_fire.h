// A turret for testing bullets: fires a single one at the start of the scene.
#pragma once

#include "engine/scene/scene_object.h"
#include "game/match/damage_info.h"

class Template;

class GunsFire : public Component {
 public:
  Ref<SceneObject> target;
  std::shared_ptr<Template> bullet;

 protected:
  void WhenStarted() override;
  void EachFrame() override { Aim(); }
  void AfterFrame() override { Aim(); }

 private:
  void Aim();  // keeps the bullet pointed at the target
  Ref<SceneObject> clone;
  kv_BulletInitSettings t_info;
};
