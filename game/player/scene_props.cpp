/*
 * Switches objects off after a time, in two ways: HideAfter starts a timer whenever it is enabled,
 * while InactiveAfter adds up frame times itself.
 */
#include "game/player/scene_props.h"

#include "engine/scene/scene_object.h"
#include "engine/time/time.h"

void DeathTrigger::WhenTriggerEntered(Collider&) {}
void MiniMapMarker::WhenStarted() {}
void MiniMapScene::WhenStarted() {}
void kv_OnVisible::WhenEnabled() {}
void kv_OnVisible::WhenDisabled() {}
void kv_OnVisible::OnSeen(bool) {}
void spawnObj::WhenStarted() {}
void spawnObj::EachPhysicsStep() {}
void PictureFrameSetup::WhenStarted() {}
void DebrisDropRandom::EachFrame() {}

void HideAfter::WhenEnabled() {
  StartTimer("Hide", seconds, 0, &HideAfter::Hide);
}

void HideAfter::Hide() {
  Owner().SetActive(false);
}

void InactiveAfter::EachFrame() {
  time += Time::FrameTime();
  if (time < inactiveAfter) return;
  // Zeroed before switching off, so the next activation has the full span again.
  time = 0;
  Owner().SetActive(false);
}
