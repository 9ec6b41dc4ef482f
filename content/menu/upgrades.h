#pragma once

class SceneObject;

void AddSupplies(SceneObject& popups);  // the popups for buying grenades and medikits; matches show them, too
