#include "content/menu/menu.h"

void FillRewards(const Menu&) {}
