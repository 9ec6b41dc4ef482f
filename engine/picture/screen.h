// The picture on the screen, to be read back.
#pragma once

#include "engine/storage/picture.h"

// Pixels count from the bottom left. Without a window, and outside the screen, they are black.
std::shared_ptr<Texture> ReadScreen(const Rect& rectangle);

// Fills a texture of the rectangle's size. The window supplies it.
using ScreenReader = std::function<void(const Rect& rectangle, Texture& into)>;
void SetScreenReader(ScreenReader reader);
bool HasScreen();  // false: what is only looked at needn't be made
