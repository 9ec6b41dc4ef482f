/*
 * These sound calls do nothing here, so the game stays silent.
 */
#include "engine/window/sound_device.h"

void StartSoundDevice() {}
void EndSoundDevice() {}
void PlaySounds() {}
