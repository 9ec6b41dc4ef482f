#pragma once

class SceneObject;

// Shows an object with a short animation: it grows from its middle, slightly beyond its final size at first.
void Spring(SceneObject& object);
