// A turret for trying bullets: fires a single one as its scene starts.
#pragma once

#include "engine/scene/scene_object.h"
#include "game/weapons/damage_info.h"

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
  void Aim();  // the bullet goes on looking at the target
  Ref<SceneObject> clone;
  kv_BulletInitSettings t_info;
};
