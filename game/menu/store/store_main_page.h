// The store's first page: what is offered today, and the way to each section.
#pragma once

#include "game/menu/shell/menu_page.h"

class StoreMainPageView : public MenuPageView {};

class StoreMainPageController : public UIController<StoreMainPageView> {
 public:
  Ref<SceneObject> PreviousPage;  // where the way back leads; none: home
};
