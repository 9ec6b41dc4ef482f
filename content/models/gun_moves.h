// How hands hold guns, fire and reload them, stab and throw. Told by gun_moves.json as ways of the hands;
// from those come the clips that bend the arms, for the player's own and for a figure's.
#pragma once

#include "engine/animation/animator_controller.h"

void RegisterGunMoves();

// Plays in the states of Animators/Figure. Its "fire" lasts as long as the time between two shots. Whoever is
// left-handed has a blade in the right hand.
std::shared_ptr<AnimatorController> GunMoves(const std::string& hold, bool ownArms, float secondsBetweenShots,
                                             bool leftHanded = false);
