// Registers effects such as sparks, smoke and bullet holes: "Effects/HitWood", "Effects/HoleWood",
// "Effects/Explosion", …
#pragma once

void RegisterEffects();
