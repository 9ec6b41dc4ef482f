/*
 * Loads the stored settings, keeping the defaults if the text is not a JSON object.
 */
#include "game/menu/options/replay_kit.h"

#include "engine/storage/settings.h"

void ReplayKitManager::OnCreate() {
  const Json stored = Json::parse(Settings::GetText("ReplayKitSettings"), nullptr, false);
  if (stored.is_object()) stored.get_to(settings);
}
