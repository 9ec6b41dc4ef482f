// Reads the picture on the screen, or keeps it there.
#pragma once

#include "engine/storage/picture.h"

// Pixels count from the bottom left. They are black outside the screen and without a window.
std::shared_ptr<Texture> ReadScreen(const Rect& rectangle);

// Fills a texture of the same size as the rectangle. Set by the window.
using ScreenReader = std::function<void(const Rect& rectangle, Texture& into)>;
void SetScreenReader(ScreenReader reader);
bool HasScreen();  // false: things that only serve to be seen can be skipped

// Keeps the last picture on the screen during this frame and the next one. Call this when a page opens: until
// then, some of its contents are missing, or the service hasn't answered.
void KeepPicture();
bool IsPictureKept();
