// Shows the heads-up display with made-up values: ./run --show Hud
#pragma once

void BuildHudScene();
