// The menu's connection to the realtime service.
#pragma once

#include "engine/scene/component.h"

class MainSceneConnection : public Component {
 public:
  inline static bool IsDisconnected = false;       // the connection dropped during a match
  inline static bool showGameModeLoading = false;  // the loader of a game mode covers the menu
};
