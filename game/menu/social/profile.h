// The player's own page: who he is, what he has done, and his kill sign.
#pragma once

#include "game/menu/shell/menu_page.h"

class PlayerProfileView : public MenuPageView {};

class PlayerProfileController : public UIController<PlayerProfileView> {
 public:
  Ref<SceneObject> PreviousPage;  // shown again when this page is left; may be none
};
