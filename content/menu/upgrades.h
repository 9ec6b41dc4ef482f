#pragma once

class SceneObject;

void AddSupplies(SceneObject& popups);  // more grenades and medikits; matches sell them, too
