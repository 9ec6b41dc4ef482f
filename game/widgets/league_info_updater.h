// Raises an event at the point of an animation when the displayed league has to change.
#pragma once

#include "engine/base/event.h"
#include "engine/scene/component.h"

class LeagueInfoUpdater : public Component {
 public:
  Event<> OnUpdateEvent;
  void OnUpdate() { OnUpdateEvent.Raise(); }  // called by the animation
};
