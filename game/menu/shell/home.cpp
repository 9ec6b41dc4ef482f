/*
 * Writes the name of the player's preferred region on the first page, in capitals.
 */
#include "game/menu/shell/home.h"

#include "engine/base/text.h"
#include "engine/ui/text.h"
#include "game/match/main_scene_connection.h"
#include "services/rooms/client.h"

void HomeController::UpdateRegionText() {
  View().regionText->text = ToUpper(EnumName(Rooms::PreferredRegion()));
}
