// For `./run --show Menu/…`: gives popups the data that other code normally sets before showing them.
#pragma once

class SceneObject;

void FillPopup(SceneObject& popup);  // sets example data; most popups need none
