/*
 * Defines both tournament steps of the menu with empty bodies, so calling them adds nothing.
 */
#include "content/menu/menu.h"

void MakeTournaments(const Menu&) {}

void FillTournaments(const Menu&) {}
