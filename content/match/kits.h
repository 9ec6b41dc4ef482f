// Medikits and ammunition: those that lie in a level ("Kits/MedKit", "Kits/Ammo") and those that are called
// from the air ("Kits/Call").
#pragma once

void RegisterKits();
