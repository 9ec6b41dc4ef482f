// Registers the animations for holding, firing and reloading guns, stabbing and throwing. gun_moves.json
// describes the path of the hands. The clips for the player's own arms and for figures are calculated from
// it.
#pragma once

#include "engine/animation/animator_controller.h"

void RegisterGunMoves();

// Replaces clips in the states of Animators/Figure. "fire" lasts as long as the time between two shots.
// `leftHanded`: for figures that carry their gun in the left hand, and therefore a blade in the right.
std::shared_ptr<AnimatorController> GunMoves(const std::string& hold, bool ownArms, float secondsBetweenShots,
                                             bool leftHanded = false);
