// A map that the player can choose for their own game.
#pragma once

#include "game/menu/hub/main_scene_connection.h"

class Image;
class Text;

class MapItem : public Component {
 public:
  Ref<Text> titleText;
  Ref<Image> previewIcon;
  Event<int> OnItemClick;  // passes the map's index in MainSceneConnection::m_scenes

  int MapId() const { return mapId; }
  // `ready` is true if this is the chosen map.
  void UpdateView(const MainSceneConnection::AllScenes& map, int number, bool ready);

 protected:
  void WhenEnabled() override;

 private:
  void OnToggleButtonClick() { OnItemClick.Raise(mapId); }
  int mapId = 0;
};
