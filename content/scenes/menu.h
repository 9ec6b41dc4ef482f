// The menu's screen: the hub on its root, the first page, the popups and the loaders.
#pragma once

class MainSceneConnection;
class SceneObject;

void AddMenuPage(MainSceneConnection& hub);
void AddMenuPopups(MainSceneConnection& hub);
void AddMenuLoaders(MainSceneConnection& hub);
void AddMenuGuide(MainSceneConnection& hub);  // after the others
