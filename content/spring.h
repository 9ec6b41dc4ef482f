#pragma once

class SceneObject;

// What has just come to light grows out of its middle, a bit too far at first.
void Spring(SceneObject& object);
