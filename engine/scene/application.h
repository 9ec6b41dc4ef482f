// The running program.
#pragma once

#include "engine/base/event.h"
#include "engine/base/version.h"

namespace Application {

const std::string& Name();
const ::Version& Version();
const std::string& VersionText();

extern Event<> OnLoaded;  // once: after the first scene woke and before its first frame

void SetPaused(bool paused);  // tells every created component on an active object
bool IsPaused();

// At the end of the frame: all hooks run, everything ends and the stores are written. Outside of a frame at
// once. The main program then leaves its loop. The game is paused first, as on a phone, where it is in the
// background before it ends: what is kept then is kept here too.
void Quit();
bool HasQuit();
void QuitIfDue();  // the frame calls it

extern Event<> OnStoresDue;  // the stores write themselves: at the end of a frame and when quitting

}
