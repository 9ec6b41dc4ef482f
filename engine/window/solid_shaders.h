// What surfaces look like. Colours are reckoned as light, and turned into the screen's at the end.
#pragma once

namespace solid_shaders {

// Parts of the following ones.
extern const char* const kAir;     // the sky's light: before kSurface, kSimple and kSky
extern const char* const kCorner;  // where a triangle's corner is: before kVertex and kSimpleVertex
extern const char* const kSkins;   // what players paint their things with: before kSurface and kSimple

extern const char* const kVertex;   // for kShadow and kSurface
extern const char* const kShadow;   // depth alone
extern const char* const kSurface;  // with grain, shadow, lamps and fog; `plain` says whether without grain

// The same at a glance, for processors that draw: they take both ways at each fork.
extern const char* const kSimpleVertex;
extern const char* const kSimple;

// The vertices of a picture over the whole framebuffer; `at` counts from 0 to 1.
extern const char* const kWhole;
extern const char* const kSkyVertex;
extern const char* const kSky;

}
