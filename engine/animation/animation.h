// Starts the animators.
#pragma once

void StartAnimation();  // called by StartWorld(); all animators are updated in Phase::Animation
