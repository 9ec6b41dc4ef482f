// The world under the game: physics, navigation, trees, animation, picture and sound.
#pragma once

// Puts every room of the world layer into the frame and adds its resource kinds. The program and the tests'
// fixture call it once, before the first scene.
void StartWorld();
