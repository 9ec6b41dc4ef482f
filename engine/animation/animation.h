// The animators of the world.
#pragma once

void StartAnimation();  // called by StartWorld(): steps all animators in Phase::Animation
