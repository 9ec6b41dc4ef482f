// The player's figure for menu pages, with their own look and gun.
#pragma once

class Customization;
class PlayerSettingsStorage;
class SceneObject;

// `body` is the child of `figure` that gets the model. With the menu's storage, the figure is updated
// whenever the profile changes. Without one, the caller sets its look.
Customization& AddOwnFigure(SceneObject& figure, SceneObject& body, PlayerSettingsStorage* storage = nullptr);
