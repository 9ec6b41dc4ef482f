// Starts physics, navigation, behaviour trees, animation, picture and sound.
#pragma once

// Lets all of these run in each frame, and registers their kinds of resources. Called once, by the program or
// the tests' fixture, after Resources::AddFileKinds() and before the first scene.
void StartWorld();
