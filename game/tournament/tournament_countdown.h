// On a text: how long the tournament on offer still runs.
#pragma once

#include "engine/scene/component.h"

class TournamentCountdown : public Component {
 protected:
  void WhenEnabled() override;
  void WhenDisabled() override;

 private:
  void ShowTimeLeft();
};
