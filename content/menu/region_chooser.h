#pragma once

class PopupChangeRegionView;
class SceneObject;

PopupChangeRegionView& AddRegionChooser(SceneObject& popups);
