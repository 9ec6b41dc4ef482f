/*
 * Defines MakeStore and FillStore with empty bodies, so calling them adds nothing.
 */
#include "content/menu/menu.h"

void MakeStore(const Menu&) {}

void FillStore(const Menu&) {}
