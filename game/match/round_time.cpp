/*
 * None of these calls changes the clock's state, so CurrentTime keeps the value it had.
 */
#include "game/match/round_time.h"

void kv_RoundTime::SetReady(bool) {}
void kv_RoundTime::Refresh() {}
void kv_RoundTime::TryToShowTrainingMatchHint() {}
void kv_RoundTime::WhenCreated() {}
void kv_RoundTime::WhenStarted() {}
void kv_RoundTime::WhenDestroyed() {}
void kv_RoundTime::EachPhysicsStep() {}
void kv_RoundTime::EachFrame() {}
