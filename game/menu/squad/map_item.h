// A map that the player can choose for a match of his own.
#pragma once

#include "game/hub/main_scene_connection.h"

class Image;
class Text;

class MapItem : public Component {
 public:
  Ref<Text> titleText;
  Ref<Image> previewIcon;
  Event<int> OnItemClick;  // the map's place in the hub's list

  int MapId() const { return mapId; }
  void UpdateView(const MainSceneConnection::AllScenes& map, int number,
                  bool ready);  // ready: the chosen one

 protected:
  void WhenEnabled() override;

 private:
  void OnToggleButtonClick() { OnItemClick.Raise(mapId); }
  int mapId = 0;
};
