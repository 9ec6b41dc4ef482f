// Plays a sound when the player's money has changed, no matter which page is responsible. Buttons that cost
// something only click, because the purchase may still fail.
#pragma once

#include "engine/scene/component.h"

class AudioSource;

class BalanceSounds : public Component {
 public:
  Ref<AudioSource> buy;
  Ref<AudioSource> reward;  // null during a match: the menu plays it afterwards

 protected:
  void EachFrame() override;

 private:
  float waited_ = 0;  // seconds since the player has earned something
};
