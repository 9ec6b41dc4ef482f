// Sparks, smoke and what shots leave behind: "Effects/HitWood", "Effects/HoleWood", "Effects/Explosion", …
#pragma once

void RegisterEffects();
