// Goods that are there for a day only.
#pragma once

#include "game/menu/shell/menu_page.h"

class BlackMarketView : public MenuPageView {};

class BlackMarketController : public UIController<BlackMarketView> {
 public:
  void Preload() {}  // so that the shop opens with today's goods
};
