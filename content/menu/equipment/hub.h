/*
 * Declares the one function that builds the loadout page's widgets.
 */
#pragma once

class EquipmentLoadoutController;
struct Menu;

void FillLoadoutHub(const Menu& menu, EquipmentLoadoutController& hub);
