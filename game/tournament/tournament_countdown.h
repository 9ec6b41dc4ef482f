// Shows in a text how long the current tournament still runs.
#pragma once

#include "engine/scene/component.h"

class TournamentCountdown : public Component {
 protected:
  void WhenEnabled() override;
  void WhenDisabled() override;

 private:
  void ShowTimeLeft();
};
