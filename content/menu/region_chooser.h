#pragma once

class PopupChangeRegionView;
class SceneObject;

// An example of a popup with a list. It is called by popups.cpp; its texts are in Localization/menu.json.
PopupChangeRegionView& AddRegionChooser(SceneObject& popups);
