/*
 * Registers SyncSteps as a call under its own name, limited by From::Controller; the frame hooks
 * do nothing.
 */
#include "game/player/foot_steps.h"

void kv_FootSteps::ListCalls(CallList& calls) {
  calls.Add("SyncSteps", &kv_FootSteps::SyncSteps, From::Controller);
}

void kv_FootSteps::WhenCreated() {}
void kv_FootSteps::EachFrame() {}
void kv_FootSteps::SyncSteps(std::string, std::string, const CallInfo&) {}
