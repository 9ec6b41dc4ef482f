// Shows a page's title in the bar while the page is open.
#pragma once

#include "engine/scene/scene_object.h"

class MainSceneConnection;
class MenuHUDView;

class MenuHUDSwitcher : public Component {
 public:
  std::string categoryKey, subCategoryKey;  // text keys; subCategoryKey may be empty
  bool showLeaderboardsButton = false, showCurrencies = false, showStoreButton = false;

  MenuHUDView* MenuHUD();
  void Switch();

 protected:
  void WhenEnabled() override { Switch(); }

 private:
  Ref<MainSceneConnection> _mainSceneConnection;
};
