// The weapons that people carry: "Prefabs/Weapons/KS_Rifle_001", the same below "Network/" as others see it,
// and below "AI/" for bots. content/models/gun_kinds.json has the values of each kind.
#pragma once

void RegisterWeapons();
void RegisterShots();  // "Bullets/KS", "Shells/Rifle", "Launched/Grenade", "Explosions/Grenade"
