// Plays the sounds of engine/sound on the device that the system prefers.
#pragma once

// Opens the device in the background. While there is none, the game is silent, and tries again every second.
void StartSoundDevice();
void EndSoundDevice();
void PlaySounds();  // call it once per frame
