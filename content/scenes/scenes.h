// The game's scenes. Each has its own file.
#pragma once

void BuildSplash();     // the first scene
void BuildTutorial();   // a scripted match for new players, until they have won it once
void BuildMainScene();  // the menu
void BuildRange();      // a yard where a single player can try everything out
