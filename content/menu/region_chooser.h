#pragma once

class PopupChangeRegionView;
class SceneObject;

// The pattern of a popup with a list. popups.cpp calls it; its texts are in Localization/menu.json.
PopupChangeRegionView& AddRegionChooser(SceneObject& popups);
