#include "content/menu/menu.h"

void MakeSquad(const Menu&) {}

void FillSquad(const Menu&) {}
