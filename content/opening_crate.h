#pragma once

class OpeningCrate;
class SceneObject;

// Adds a crate that opens, to the middle of its parent. `side` is the size of its square area, which includes
// room for the lid; its light reaches beyond. Pressing it skips the animation.
OpeningCrate& AddOpeningCrate(SceneObject& parent, float side);
