// The player's figure for pages, in his own look and with his own gun.
#pragma once

class Customization;
class PlayerSettingsStorage;
class SceneObject;

// `body` stands below the figure. With the menu's storage it is dressed whenever the profile changes; without
// one, whoever shows it dresses it.
Customization& AddOwnFigure(SceneObject& figure, SceneObject& body, PlayerSettingsStorage* storage = nullptr);
