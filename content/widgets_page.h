// Shows every widget, for working on the game's look: ./run --show Widgets
#pragma once

void BuildWidgetsPage();
