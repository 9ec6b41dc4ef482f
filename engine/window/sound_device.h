// Plays what engine/sound says is to be heard.
#pragma once

// Without a device one line says so, and the game goes on in silence.
void StartSoundDevice();
void EndSoundDevice();
void PlaySounds();  // once a frame
