#include "content/menu/menu.h"

void MakeEquipment(const Menu&) {}

void FillEquipment(const Menu&) {}
