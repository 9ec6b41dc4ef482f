// Shows whether a boost is active, and for how long.
#pragma once

#include "engine/base/date_time.h"
#include "engine/scene/scene_object.h"
#include "services/backend/records/item_settings.h"

class Text;

class EquipmentLoadoutBoostTile : public Component {
 public:
  BoostTypes type = BoostTypes::Dmg;  // only Dmg or Exp
  Ref<SceneObject> activeState, inactiveState;
  Ref<Text> countdown;

 protected:
  void WhenEnabled() override { UpdateView(); }

 private:
  void UpdateView();
  DateTime End() const;  // when the boost that lasts longest ends; in the past if none is active
};
