// The options: the first page leads to controls, sound and display, language and more.
#pragma once

#include "game/menu/shell/menu_page.h"

class OptionsView : public MenuPageView {};

class OptionsController : public UIController<OptionsView> {};
