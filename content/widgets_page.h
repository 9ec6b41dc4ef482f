// A page with every widget, for those who work on the look: ./run --show Widgets
#pragma once

void BuildWidgetsPage();
