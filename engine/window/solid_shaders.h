// What surfaces look like. Colours are reckoned as light, and turned into the screen's at the end.
#pragma once

namespace solid_shaders {

extern const char* const kAir;      // stands before kSurface and kSky
extern const char* const kVertex;   // for all of them
extern const char* const kShadow;   // depth alone
extern const char* const kSurface;  // with light, shadow, lamps and fog

extern const char* const
    kWhole;  // the vertices of a picture over the whole framebuffer; `at` counts from 0 to 1

extern const char* const kSkyVertex;
extern const char* const kSky;

}
