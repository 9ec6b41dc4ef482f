// The game's scenes, each in a file of its own.
#pragma once

void BuildSplash();     // the first one
void BuildTutorial();   // a scripted match, until it has been won once
void BuildMainScene();  // the menu
void BuildRange();      // a yard to try out what a player can do, alone
void BuildOpening();    // what the film before the first match shows
