// Registers the weapons: "Prefabs/Weapons/KS_Rifle_001" is the player's own; the same name below "Network/"
// is what other players see, and below "AI/" what bots carry. The values of each kind are in
// content/models/gun_kinds.json.
#pragma once

void RegisterWeapons();
void RegisterShots();  // "Bullets/KS", "Shells/Rifle", "Launched/Grenade", "Explosions/Grenade"
