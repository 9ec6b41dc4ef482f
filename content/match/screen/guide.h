// Guides new players through the tutorial: hints, markers, and pictures of the keys or fingers to use.
#pragma once

#include "game/match/tutorial/cut_scene_tutor.h"

// Adds these to the match's screen, and sets the tutorial director's references to them.
void AddGuide(SceneObject& screen, CutScene_Tutor::part_Base_Source& source);
