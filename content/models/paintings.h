// Registers "Props/Painting": a frame with a picture of one of the arenas, which changes with every match.
#pragma once

void RegisterPaintings();
