/*
 * Gives the ladder and the player on it empty hooks: entering a trigger, latching and jumping off
 * change no state.
 */
#include "game/player/ladders.h"

void kv_Ladder::WhenStarted() {}

void kv_LadderPlayer::WhenCreated() {}
void kv_LadderPlayer::EachFrame() {}
void kv_LadderPlayer::WhenTriggerEntered(Collider&) {}
void kv_LadderPlayer::WhenTriggerLeft(Collider&) {}
void kv_LadderPlayer::LadderUpdate() {}
void kv_LadderPlayer::LatchLadder(SceneObject&) {}
void kv_LadderPlayer::UnlatchLadder() {}
void kv_LadderPlayer::JumpUnlatchLadder() {}
