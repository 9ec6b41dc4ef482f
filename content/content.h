// The game's content: scenes, object templates and resources.
#pragma once

// Registers all scenes, templates and kinds of resources. Each program calls it once at startup.
void RegisterContent();
