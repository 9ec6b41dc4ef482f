// The heads-up display over the yard, with invented figures: ./run --show Hud
#pragma once

void BuildHudScene();
