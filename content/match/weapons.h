// The weapons that people carry: "Prefabs/Weapons/KS_Rifle_001", the same below "Network/" as others see it,
// and below "AI/" for bots. content/models/gun_kinds.json tells what their kinds make of them.
#pragma once

void RegisterWeapons();
void RegisterShots();  // "Bullets/KS", "Shells/Rifle", "Launched/Grenade", "Explosions/Grenade"
