// Medikits and ammunition: the kits placed in levels ("Kits/MedKit", "Kits/Ammo"), and the flare that calls
// one from the air ("Kits/Call").
#pragma once

void RegisterKits();
