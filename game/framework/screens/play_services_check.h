// What the game needs on the device before it can start.
#pragma once

bool CheckPlayServicesAvailable();  // if not, a dialog tells the player what is missing
