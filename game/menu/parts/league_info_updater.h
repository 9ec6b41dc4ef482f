// Runs at the moment of a motion when what it shows has to change.
#pragma once

#include "engine/base/event.h"
#include "engine/scene/component.h"

class LeagueInfoUpdater : public Component {
 public:
  Event<> OnUpdateEvent;
  void OnUpdate() { OnUpdateEvent.Raise(); }  // called by the motion
};
