// The parts of RegisterContent. Each folder has its own, in register.cpp.
#pragma once

void RegisterModels();
void RegisterMatch();
void RegisterMatchScreens();
void RegisterScenes();
