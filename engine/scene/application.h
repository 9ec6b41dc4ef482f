// The running program: its name and version, pausing and quitting.
#pragma once

#include "engine/base/event.h"
#include "engine/base/version.h"

namespace Application {

const std::string& Name();
const ::Version& Version();
const std::string& VersionText();

extern Event<> OnLoaded;  // once, after the first scene was activated and before its first frame

void SetPaused(bool paused);  // calls WhenPaused on all created components of active objects
bool IsPaused();

// Ends the game at the end of the frame, or immediately if no frame is running: pauses it, runs the
// WhenQuitting hooks, destroys everything and writes the stores. The main program then leaves its loop. The
// game is paused first because phones do the same: they move a game to the background before ending it, so
// some code only saves its data on pause.
void Quit();
bool HasQuit();
void QuitIfDue();  // called in every frame

extern Event<> OnStoresDue;  // the stores write their data: at the end of each frame and when quitting

}
