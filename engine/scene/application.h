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
void Quit();  // hooks run, stores are written; the main program then leaves its loop
bool HasQuit();

extern Event<> OnStoresDue;  // the stores write themselves: at the end of a frame and when quitting

}
