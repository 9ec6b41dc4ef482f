// Starts a monster's behaviour tree once the monster has risen out of the ground.
#pragma once

#include "game/match/bots/unit_behavior_initializer.h"

class Template;

class MorkinBehaviorInitializer : public UnitBehaviorInitializer {
 public:
  // The effect on the ground for each way of rising; may be null.
  std::array<std::shared_ptr<Template>, 3> SpawnTypeItems;

  // Does nothing while the monster is rising. A boss keeps its tree.
  void SetDataHolder() override;

 protected:
  void WhenCreated() override;
  void WhenStarted() override;
  Tree* TakeTree() override;

 private:
  Routine GroundUpDelay();
  Routine DisableAgent();
  bool HasRisen();  // true if the rising animation is over
  void ShowRising();

  int spawnType = 0;  // the way of rising, which each game chooses at random
  RoutineHandle rising_;
};
