// The parts of RegisterContent: what each folder adds, in a register.cpp of its own.
#pragma once

void RegisterModels();
void RegisterMatch();
void RegisterMatchScreens();
void RegisterScenes();
