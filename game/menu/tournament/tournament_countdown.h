// Shows how much time is left in the current tournament.
#pragma once

#include "engine/scene/component.h"

class TournamentCountdown : public Component {
 protected:
  void WhenEnabled() override;
  void WhenDisabled() override;

 private:
  void ShowTimeLeft();
};
