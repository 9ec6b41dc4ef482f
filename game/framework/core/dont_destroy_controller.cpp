/*
 * Activates one list of objects as roots and passes the other to KeepAcrossScenes, on the first
 * creation only.
 */
#include "game/framework/core/dont_destroy_controller.h"

#include "engine/scene/find.h"

void DontDestroyController::WhenCreated() {
  // Sets the flag before the work, so another instance created meanwhile returns here.
  if (std::exchange(initialized, true)) return;
  for (const auto& object : dontDestroyOnLoadObjects) {
    object->SetParent(nullptr);
    object->SetActive(true);
  }
  for (const auto& object : dontDestroyOnLoadObjects2) KeepAcrossScenes(*object);
}
