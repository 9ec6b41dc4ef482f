// Gives the bar a page's own title while the page is open.
#pragma once

#include "engine/scene/scene_object.h"

class MainSceneConnection;
class MenuHUDView;

class MenuHUDSwitcher : public Component {
 public:
  std::string categoryKey, subCategoryKey;  // texts; the second one may be empty
  bool showLeaderboardsButton = false, showCurrencies = false, showStoreButton = false;

  MenuHUDView* MenuHUD();
  void Switch();

 protected:
  void WhenEnabled() override { Switch(); }

 private:
  Ref<MainSceneConnection> _mainSceneConnection;
};
