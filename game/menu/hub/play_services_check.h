// Checks the services of the device that the game needs to start.
#pragma once

bool CheckPlayServicesAvailable();  // if false, a dialog has told the player what is missing
