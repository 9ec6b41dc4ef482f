#include "content/menu/menu.h"

void MakeOptions(const Menu&) {}

void FillOptions(const Menu&) {}
