/*
 * Accepts combo and wave items, but does nothing with them.
 */
#include "game/match_ui/combos.h"

void CombosController::AddComboItem(const std::string&) {}
void CombosController::AddComboNewWaveItem(int) {}
