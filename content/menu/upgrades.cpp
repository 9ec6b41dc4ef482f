#include "content/menu/menu.h"

void FillUpgrades(const Menu&) {}
