// Shows a page's title in the bar while the page is open.
#pragma once

#include "engine/scene/component.h"

class MenuHUDSwitcher : public Component {
 public:
  std::string categoryKey, subCategoryKey;  // text keys; subCategoryKey may be empty
  bool showLeaderboardsButton = false, showCurrencies = false, showStoreButton = false;

  void Switch();

 protected:
  void WhenEnabled() override { Switch(); }
};
