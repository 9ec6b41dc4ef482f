// Marks the buttons that lead back to the previous page. Each page has its own, but for players, they are one
// button: quick clicks on it lead back through several pages.
#pragma once

#include "engine/scene/component.h"

class BackButton : public Component {};
