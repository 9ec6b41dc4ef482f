// What the window draws. All of it can be read and changed without one.
#pragma once

void StartPicture();  // called by StartWorld()
