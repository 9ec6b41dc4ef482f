// What guides a newcomer through his first match: hints, marks, and pictures of the keys or fingers to use.
#pragma once

#include "game/match/cut_scene_tutor.h"

// On the match's screen; sets the director's references to it.
void AddGuide(SceneObject& screen, CutScene_Tutor::part_Base_Source& source);
