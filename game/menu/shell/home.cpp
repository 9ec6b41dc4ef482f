#include "game/menu/shell/home.h"

void HomeController::UpdateRegionText() {}
