// "Props/Painting": a frame with the picture of one of the arenas, another one in each match.
#pragma once

void RegisterPaintings();
