// The game's own services, which run from the first scene to the end of the program.
#pragma once

void StartGameServices();  // call it when the first scene has loaded, because it contains their listeners
