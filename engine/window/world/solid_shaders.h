// The shaders of surfaces. They calculate with amounts of light, and convert these to screen colours at the
// end.
#pragma once

namespace solid_shaders {

// Parts that must precede others. kAir needs a constant `quick`: true saves a processor time.
extern const char* const kColors;  // of the sky and the sun, before kAir and kSkyVertex
extern const char* const kAir;     // the light of the sky, before kSurface, kSimple and kSky
extern const char* const kCorner;  // reads the corner of a triangle, before kVertex and kSimpleVertex
extern const char* const kSkins;   // the skins that players buy for their items, before kSurface and kSimple
extern const char* const kFlat;    // before kSurface and kSimpleVertex
extern const char* const kGrain;   // what surfaces consist of; after kSkins, before kSurface

extern const char* const kVertex;  // for kShadow and kSurface
extern const char* const kShadow;  // only depth
// With grain, shadows, lamps and fog; needs a constant `plain`: true leaves out the grain.
extern const char* const kSurface;

// Simplified versions for drawing with the processor, which calculates both sides of each branch. They do as
// much as possible at the corners, because there are many more pixels. kSimple needs a constant `painted`:
// false leaves out the skins.
extern const char* const kSimpleVertex;  // after kAir, too
extern const char* const kSimple;

// The vertices of a picture that covers the whole framebuffer. `at` goes from 0 to 1.
extern const char* const kWhole;
extern const char* const kSkyVertex;
// Replaces kColors before kSky. A processor needs thirty instructions for each number of a uniform, but only
// one for those that the vertices pass on.
extern const char* const kSkyColors;
extern const char* const kSky;

}
