// Adds the instructor of the tutorial. He walks ahead to the place that the current hint is about, and waits
// there for the player.
#pragma once

class CutScene_Tutor;
struct PlacedLevel;

void AddInstructor(const PlacedLevel& level, CutScene_Tutor& director);
