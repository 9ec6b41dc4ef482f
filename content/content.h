// What the game is filled with.
#pragma once

// Registers all scenes, templates and resource kinds. The programs call it once.
void RegisterContent();
