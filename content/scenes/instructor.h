// Who shows a newcomer the way: he walks ahead to where the hint leads, and waits there.
#pragma once

class CutScene_Tutor;
struct PlacedLevel;

void AddInstructor(const PlacedLevel& level, CutScene_Tutor& director);
