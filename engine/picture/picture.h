// Everything that the window draws. It can be read and changed without a window.
#pragma once

void StartPicture();  // called by StartWorld()
