// The game's own services that live from the first scene to the end of the program.
#pragma once

void StartGameServices();  // when the first scene has loaded: the native side looks there for its listeners
