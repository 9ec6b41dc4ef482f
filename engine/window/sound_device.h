// Plays the sounds of engine/sound.
#pragma once

// Without a sound device, this is logged once, and the game continues in silence until there is one.
void StartSoundDevice();
void EndSoundDevice();
void PlaySounds();  // call it once per frame
