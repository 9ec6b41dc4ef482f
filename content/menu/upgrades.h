#pragma once

class SceneObject;

void AddSupplies(SceneObject& popups);  // more grenades and med kits; matches sell them, too
