/*
 * Gives the menu two social steps that do nothing when called.
 */
#include "content/menu/menu.h"

void MakeSocial(const Menu&) {}

void FillSocial(const Menu&) {}
