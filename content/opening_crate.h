#pragma once

class OpeningCrate;
class SceneObject;

// In the middle of its parent, in a square that leaves room for the lid; its light reaches further. A press
// on it goes on at once.
OpeningCrate& AddOpeningCrate(SceneObject& parent, float side);
