// Whether a boost runs, and how long still.
#pragma once

#include "engine/base/date_time.h"
#include "engine/scene/scene_object.h"
#include "services/backend/records/item_settings.h"

class Text;

class EquipmentLoadoutBoostTile : public Component {
 public:
  BoostTypes type = BoostTypes::Dmg;  // or Exp
  Ref<SceneObject> activeState, inactiveState;
  Ref<Text> countdown;

 protected:
  void WhenEnabled() override { UpdateView(); }

 private:
  void UpdateView();
  DateTime End() const;  // of the one that runs longest; long ago: none runs
};
