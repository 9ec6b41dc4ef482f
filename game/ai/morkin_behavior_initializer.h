// Gives a monster its brain once it has risen out of the ground.
#pragma once

#include "game/ai/unit_behavior_initializer.h"

class Template;

class MorkinBehaviorInitializer : public UnitBehaviorInitializer {
 public:
  // The effect below each way of rising; may be none.
  std::array<std::shared_ptr<Template>, 3> SpawnTypeItems;

  // Nothing happens while it rises. A boss keeps his tree.
  void SetDataHolder() override;

 protected:
  void WhenCreated() override;
  void WhenStarted() override;
  Tree* TakeTree() override;

 private:
  Routine GroundUpDelay();
  Routine DisableAgent();
  bool HasRisen();  // its animator stands on its own feet
  void ShowRising();

  int spawnType = 0;  // each client draws its own
  RoutineHandle rising_;
};
