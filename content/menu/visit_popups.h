// What popups need that others fill before they show them.
#pragma once

class SceneObject;

void FillPopup(SceneObject& popup);  // with something to look at; most need nothing
