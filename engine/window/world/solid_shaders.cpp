/*
 * Holds the GLSL text from which programs for surfaces, the sky and whole pictures are put
 * together. A surface's corners come from buffer textures: Stand() fetches one, moves it by its
 * bone and passes it on. Its light is then calculated for each pixel in kSurface, or mostly at the
 * corners in kSimpleVertex and finished in kSimple. Both ways read the same four cells at the head
 * of an object, so a change to their layout concerns both, and whatever fills the table. Colours
 * remain amounts of light until OnScreen() converts them last, because light can't be added
 * correctly after that.
 */
#include "engine/window/world/solid_shaders.h"

const char* const solid_shaders::kColors = R"(
uniform vec3 skyColor, horizonColor, groundColor, sunColor, sunDirection;  // sunDirection points to the sun
)";

// The light of the sky, which surfaces reflect, and into which distant ones fade.
const char* const solid_shaders::kAir = R"(
vec3 SkyAt(vec3 direction) {
  float up = direction.y;
  vec3 above = mix(horizonColor, skyColor, sqrt(clamp(up, 0, 1)) * (0.85 + 0.15 * up));
  return mix(above, groundColor, smoothstep(0.0, -0.25, up));
}
vec3 Haze(float towardsSun) {  // the air is brighter around the sun
  float towards = max(towardsSun, 0), square = towards * towards;
  return sunColor * (square * square * towards * 0.16);
}
vec3 Curve(vec3 light) {
  if (!quick) return pow(light, vec3(1 / 2.2));
  vec3 root = sqrt(light);
  return root * 1.0082 + sqrt(root) * 0.0697 - light * 0.0798;  // differs by less than one of 255 steps
}
vec3 OnScreen(vec3 light) {
  float most = max(max(light.r, light.g), light.b);
  light *= 1.2 * (1 + most * 0.11) / (1 + most * 0.35);  // keeps bright places from being overexposed
  vec3 seen = Curve(clamp(light, 0, 1));
  seen = clamp(mix(vec3(dot(seen, vec3(0.3, 0.59, 0.11))), seen, 1.12), 0, 1);  // fuller colours
  return mix(seen, seen * seen * (3 - 2 * seen), 0.25);                         // and deeper shades
}
)";

// Each corner takes two cells: the bits of its position and a packed colour, then its normal and
// bone. Corner 5 of group 2 is at (2 * 24 + 5) * 2 = 106. A bone is three rows of a matrix, so
// bone 2 of an object at cell 100 starts at 100 + 4 + 6 = 110. scale2 holds the squared lengths of
// the matrix's columns; dividing the normal by it before turning keeps it upright on stretched
// objects, and 1e-8 prevents a division by zero on flattened ones. The normal isn't 1 long
// afterwards, so users must normalize it. Alpha isn't converted, because it marks blood and
// painted parts.
const char* const solid_shaders::kCorner = R"(
const int kCornersOfGroup = 24, kHead = 4;  // cells before an object's first bone

uniform usamplerBuffer corners;
uniform samplerBuffer objects;
uniform mat4 toScreen;

layout(location = 0) in vec2 group;  // the index of a group of six quads, and the object's first cell

out vec3 place, normal, own;  // own: in the object's space, in metres
out vec3 size;
out vec4 color;
flat out int object;

void Stand() {
  int corner = (int(group.x) * kCornersOfGroup + gl_VertexID) * 2;
  uvec4 first = texelFetch(corners, corner), second = texelFetch(corners, corner + 1);
  object = int(group.y);
  int bone = object + kHead + int(second.w) * 3;
  vec4 x = texelFetch(objects, bone), y = texelFetch(objects, bone + 1), z = texelFetch(objects, bone + 2);
  vec4 point = vec4(uintBitsToFloat(first.xyz), 1);
  place = vec3(dot(x, point), dot(y, point), dot(z, point));
  vec3 scale2 = max(x.xyz * x.xyz + y.xyz * y.xyz + z.xyz * z.xyz, 1e-8);
  vec3 turned = uintBitsToFloat(second.xyz) / scale2;
  normal = vec3(dot(x.xyz, turned), dot(y.xyz, turned), dot(z.xyz, turned));
  size = sqrt(scale2);
  own = point.xyz * size;
  color = vec4((uvec4(first.w) >> uvec4(0, 8, 16, 24)) & 255u) / 255.0;
  color.rgb = pow(color.rgb, vec3(2.2));  // converts the screen colour to an amount of light
  gl_Position = toScreen * vec4(place, 1);
}
)";

// Stand() sets gl_Position and all that kSurface reads from the corners, so nothing is left to do
// here. It must follow kCorner.
const char* const solid_shaders::kVertex = R"(
void main() { Stand(); }
)";

// Depth is written without any output of the shader. Nothing is discarded here, so a burning
// object keeps its whole outline in the depth, whatever holes kSurface shows.
const char* const solid_shaders::kShadow = R"(
void main() {}
)";

// Chance() turns a place into a number from 0 to 1 that is the same in each frame, so patterns
// don't flicker. Cloud() blends the numbers at the eight corners of a cell: first along z, then x,
// then y. The order of the corners in `low` and `high` must fit the swizzles in `row`. The curve
// at * at * (3 - 2 * at) is level at both ends, which hides the borders of cells. Painted()
// expects metres in the object's own space, so that the pattern moves along with it. Stripes, for
// example, are 1 / 14 m wide along an axis. Callers leave out skin 0; numbers above 6 get two
// tones.
const char* const solid_shaders::kSkins = R"(
float Chance(vec3 p) {
  p = fract(p * 0.3183099 + vec3(0.71, 0.113, 0.419));
  p *= 17.0;
  return fract(p.x * p.y * p.z * (p.x + p.y + p.z));
}
float Cloud(vec3 p) {
  vec3 cell = floor(p), at = fract(p);
  at = at * at * (3 - 2 * at);
  vec4 low = vec4(Chance(cell), Chance(cell + vec3(1, 0, 0)), Chance(cell + vec3(0, 1, 0)),
                  Chance(cell + vec3(1, 1, 0)));
  vec4 high = vec4(Chance(cell + vec3(0, 0, 1)), Chance(cell + vec3(1, 0, 1)), Chance(cell + vec3(0, 1, 1)),
                   Chance(cell + vec3(1, 1, 1)));
  vec4 mixed = mix(low, high, at.z);
  vec2 row = mix(mixed.xz, mixed.yw, at.x);
  return mix(row.x, row.y, at.y);
}

// Skins paint some parts of a character or gun in two colours. `ground` is the part's own colour.
vec3 Painted(int skin, vec3 p, vec3 ground, vec3 first, vec3 second) {
  float blot = Cloud(p * 9);
  if (skin == 1) return blot > 0.6 ? first : Cloud(p * 13 + 7) > 0.58 ? second : ground;  // camouflage
  if (skin == 2) {                                                                       // flames
    float flame = fract(p.z * 2.2 + p.y) * 1.2 - Cloud(vec3(p.xy * 18, p.z * 5)) * 0.7;
    return flame < 0.1 ? first : flame < 0.3 ? second : ground * 0.35;
  }
  if (skin == 3) {  // scales
    vec2 at = vec2(p.x + p.z, p.y + p.z * 0.4) * 22;
    at.x += 0.5 * mod(floor(at.y), 2);
    return mix(first, second, smoothstep(0.25, 0.6, length(fract(at) - vec2(0.5, 0.9))));
  }
  if (skin == 4) {  // diamonds
    vec2 at = vec2(p.z + p.x, p.y) * 9;
    return mod(floor(at.x + at.y) + floor(at.x - at.y), 2) < 0.5 ? first : second;
  }
  if (skin == 5) return mix(first, second, step(0.62, Cloud(p * 5 + Cloud(p * 20))));  // splashes
  if (skin == 6) return fract((p.z + p.y + p.x) * 7) < 0.5 ? first : second;           // stripes
  return mix(first, second, smoothstep(0.35, 0.75, Cloud(p * 4)));                      // two tones
}
)";

// The largest part of the normal decides which axis is dropped; its sign doesn't matter. On walls,
// the second coordinate is the height, which keeps rows of bricks level. A wall that faces along
// x, at (5, 2, 3), gives (3, 2). The normal needn't be 1 long, because its parts are only compared
// with each other.
const char* const solid_shaders::kFlat = R"(
// Returns the two coordinates along a face, so that a flat pattern fits each side.
vec2 Flat(vec3 p, vec3 side) {
  side = abs(side);
  if (side.y > side.x && side.y > side.z) return p.xz;
  return side.x > side.z ? p.zy : p.xy;
}
)";

// Joint() measures the way to the nearest whole number: 2.98 gives 0.02. It softens the line by
// fwidth(), the step from one pixel to the next, so that thin lines in the distance don't flicker;
// that function exists only in fragment shaders, so this part can't precede a vertex shader.
// Places are in metres, and the factors set the sizes: at.x / 3 makes slabs of 3 m, at.x * 4
// planks of 25 cm, and at.y * 5 rows of bricks 20 cm high. Odd rows are moved by half a brick,
// also below zero, since mod() of -1 and 2 is 1. The result is a factor for the colour.
const char* const solid_shaders::kGrain = R"(
float Joint(float at, float width) {  // 1 on lines at whole numbers
  float away = abs(fract(at + 0.5) - 0.5), soft = fwidth(at);
  return 1 - smoothstep(width, width + soft * 1.5, away);
}

// How light this kind of surface is at a place, around 1. `at` is the same place on its face.
float Grain(int kind, vec3 p, vec2 at) {
  if (kind == 0) return 1.0;
  if (kind == 1) {  // concrete, poured in slabs
    float stain = Cloud(p * 0.7) * 0.14 + Cloud(p * 5) * 0.06;
    return (0.92 + stain) * (1 - 0.16 * Joint(at.x / 3, 0.006) - 0.16 * Joint(at.y / 3, 0.006));
  }
  if (kind == 2) {  // planks
    float plank = floor(at.x * 4);
    return (0.84 + 0.26 * Chance(vec3(plank, 3, 7)) + 0.08 * Cloud(vec3(at.x * 30, at.y * 1.5, plank))) *
           (1 - 0.35 * Joint(at.x * 4, 0.03));
  }
  if (kind == 3) {  // plates with seams
    float plate = Chance(vec3(floor(at), 1));
    return (0.95 + 0.1 * plate) * (1 - 0.22 * Joint(at.x, 0.012) - 0.22 * Joint(at.y, 0.012));
  }
  if (kind == 4) return 0.9 + 0.12 * Cloud(p * 0.9) + 0.1 * Cloud(p * 14);  // sand, soil
  if (kind == 5) {  // bricks
    float row = floor(at.y * 5);
    float along = at.x * 2.2 + 0.5 * mod(row, 2);
    float joint = max(Joint(at.y * 5, 0.05), Joint(along, 0.025));
    return mix(0.88 + 0.24 * Chance(vec3(floor(along), row, 2)), 1.15, joint);
  }
  return 0.86 + 0.3 * Cloud(p * 2.2) * Cloud(p * 9);  // rust, moss
}
)";

// The fourth number of the third cell packs a skin in its low six bits and then flags: 577 = 512 +
// 64 + 1 is a character made of blocks with skin 1. Blood comes after skin and grain, so that it
// covers both. A burn of 0 means untouched; at 1, `gone` is 1.25, above the 1.05 that `left` can
// reach, so nothing remains. Lit() starts 1.6 texels off the surface, or it would shade itself,
// and fades out over the last fifth of the reach, so that shadows have no visible end. The colour
// is already multiplied by the opacity, which blending must take into account.
const char* const solid_shaders::kSurface = R"(
uniform samplerBuffer objects;
uniform sampler2DShadow shadows;
uniform mat4 toShadow;
uniform vec4 shadowReach;  // distance, texel in metres, softness in texels, whether there are shadows
uniform vec3 eye, ambientSky, ambientGround;
uniform vec4 fog;  // its colour and density
uniform int lamps;  // the table of objects starts with two cells for each lamp
uniform sampler2D noiseTex, decalTex;
uniform sampler3D lampLight;
uniform vec3 gridFrom, gridSize;  // size 0: there are no fixed lamps
uniform sampler3D skyLight;
uniform vec3 shadeFrom, shadeSize;  // size 0: the sky is open everywhere
uniform float seconds, wet;

in vec3 place, normal, own, size;
in vec4 color;
flat in int object;
out vec4 seen;

float Lit(vec3 side) {
  if (shadowReach.w == 0) return 1.0;
  float away = length(place - eye);
  if (away > shadowReach.x) return 1.0;
  vec3 from = place + side * shadowReach.y * 1.6;
  vec3 at = (toShadow * vec4(from, 1)).xyz * 0.5 + 0.5;
  if (any(lessThan(at, vec3(0))) || any(greaterThan(at, vec3(1)))) return 1.0;
  vec2 texel = shadowReach.z / vec2(textureSize(shadows, 0));
  float light = texture(shadows, at) * 2;
  if (shadowReach.z > 0) {
    light += texture(shadows, at + vec3(texel * vec2(0.9, 0.4), 0)) +
             texture(shadows, at + vec3(texel * vec2(-0.4, 0.9), 0)) +
             texture(shadows, at + vec3(texel * vec2(-0.9, -0.4), 0)) +
             texture(shadows, at + vec3(texel * vec2(0.4, -0.9), 0));
    light /= 6;
  } else {
    light /= 2;
  }
  return mix(light, 1, smoothstep(0.8, 1.0, away / shadowReach.x));
}

void main() {
  vec4 tint = texelFetch(objects, object), first = texelFetch(objects, object + 1);
  vec4 second = texelFetch(objects, object + 2), nature = texelFetch(objects, object + 3);
  float smoothness = nature.x, metal = nature.y, burn = nature.z, glow = nature.w;
  int grain = int(first.w), skin = int(second.w) & 63;
  bool block = (int(second.w) & 64) != 0, water = (int(second.w) & 128) != 0;
  bool shaded = (int(second.w) & 256) == 0, figure = (int(second.w) & 512) != 0;
  if (plain) grain = 0;

  vec3 side = normalize(gl_FrontFacing ? normal : -normal);
  vec3 look = normalize(place - eye);
  vec3 ground = color.rgb;
  bool painted = color.a > 0.25 && color.a < 0.75;
  if (painted && skin > 0) ground = Painted(skin, own, ground, first.rgb, second.rgb);
  vec3 inside = block ? place : own;
  ground *= tint.rgb * Grain(grain, inside, Flat(inside, normal));
  if (color.a < 0.45) {  // blood, with a ragged edge and splashes around it
    vec2 at = Flat(own, normal);
    float reach = max(texture(noiseTex, at * 4).r * 0.8, texture(decalTex, at * 5).a);
    if (color.a < 0.1 + 0.32 * reach) ground = vec3(0.1, 0.003, 0.003), smoothness = 0.7, metal = 0;
  }

  if (block) {  // worn edges are lighter
    vec3 inside = size / 2 - abs(own);
    float edge = max(min(inside.x, inside.y), min(max(inside.x, inside.y), inside.z));
    float away = length(place - eye);
    ground *= 1 + 0.35 * (1 - smoothstep(0.012, 0.03, edge)) * (1 - smoothstep(15, 40, away));
  }
  if (burn != 0) {  // turns black above -0.5; later, holes with glowing edges spread
    float gone = (burn + 0.5) / 1.5 * 1.25;
    float left = 0.15 + 0.6 * texture(noiseTex, Flat(own, normal) * 2.5).r + 0.3 * Cloud(own * 9) - gone;
    if (left < 0) discard;
    ground = mix(ground, vec3(0.015), smoothstep(0.45, 0.2, left));
    if (left < 0.03) ground = vec3(1, 0.22, 0.02), glow += 0.4;
  }

  vec3 before = place + side * 0.55;
  before.y += 0.25 - 0.25 * abs(side.y);  // the foot of a wall gets no light from the storey below
  vec4 lit = gridSize.x > 0 ? texture(lampLight, (before - gridFrom) / gridSize) : vec4(0);
  if (wet > 0 && !water) {  // everything in the open gets darker and shinier, most of all puddles
    float soaked = wet * smoothstep(0.3, 0.9, side.y) * (1 - lit.w);
    if (soaked > 0) {
      float puddle = plain ? 0.4 : smoothstep(0.45, 0.65, Cloud(vec3(place.xz * 0.45, 2)));
      ground *= 1 - soaked * (0.2 + 0.15 * puddle);
      smoothness = mix(smoothness, 0.55 + 0.4 * puddle, soaked);
    }
  }

  float opacity = tint.a;
  if (water) {
    vec2 wave = vec2(Cloud(vec3(place.xz * 1.7, seconds * 0.6)), Cloud(vec3(place.zx * 1.7 + 9, seconds * 0.6)));
    side = normalize(side + vec3(wave.x - 0.5, 0, wave.y - 0.5) * 0.3);
  }

  float towardsSun = max(dot(side, sunDirection), 0);
  vec3 sun = sunColor * (towardsSun > 0 ? towardsSun * (shaded ? Lit(side) : 1) : 0);
  float open = shadeSize.x > 0 ? texture(skyLight, (place + side * 0.5 - shadeFrom) / shadeSize).a : 1.0;
  vec3 around = mix(ambientGround, ambientSky, side.y * 0.5 + 0.5);
  around *= 0.9 + 0.22 * dot(side, sunDirection);               // the sky is brightest around the sun
  around += sunColor * ambientGround * (0.16 - 0.16 * side.y);  // light that the ground reflects
  vec3 light = around * open + sun * (0.6 + 0.4 * open);
  light += lit.rgb;
  for (int i = 0; i < lamps; ++i) {
    vec4 lamp = texelFetch(objects, i * 2);
    vec3 way = lamp.xyz - place;
    float away = length(way), near = clamp(1 - away / lamp.w, 0, 1);
    light += texelFetch(objects, i * 2 + 1).rgb * near * near * (0.25 + 0.75 * max(dot(side, way / away), 0));
  }

  vec3 mirrored = reflect(look, side);
  float aslant = 1 - max(-dot(look, side), 0), square = aslant * aslant, grazing = square * square * aslant;
  float shine = mix(0.04, 1, grazing * smoothness) * smoothness;
  vec3 glint = sun * pow(max(dot(mirrored, sunDirection), 0), mix(8, 160, smoothness)) * smoothness * 2;
  vec3 mirror = mix(light * 0.45, SkyAt(mirrored), smoothstep(0.5, 0.95, open)) * (side.y * 0.3 + 0.7);
  vec3 result = ground * light * (1 - 0.6 * metal) + mirror * shine +
                metal * smoothness * ground * mirror * 1.1 + glint * mix(vec3(0.4), ground * 2, metal);
  result += ground * glow * 2;
  // A lighter outline makes characters stand out.
  if (figure) result += ambientSky * (square * (side.y * 0.25 + 0.35));
  if (opacity < 1) opacity = max(opacity, max(shine, dot(glint, vec3(0.3))));

  float thick = length(place - eye) * fog.w, mist = 1 - exp(-thick * sqrt(thick));
  vec3 haze = mix(fog.rgb, SkyAt(look), 0.35) + Haze(dot(look, sunDirection));
  result = mix(result, haze, figure ? mist * 0.6 : mist);  // distant characters stay visible
  seen = vec4(OnScreen(result) * opacity, opacity);
}
)";

// Calculates everything that changes evenly along a surface.
const char* const solid_shaders::kSimpleVertex = R"(
uniform vec3 eye, ambientSky, ambientGround, shadeFrom, shadeSize;
uniform vec4 fog;
uniform float wet;
uniform mat4 toShadow;

out vec3 ground, first, second;  // the surface's own colour, and those of its skin
out vec3 open, direct;           // light from the sky, and from the sun
out vec3 mirrored, haze;
out vec3 inGrid, inShadows, inGrains;  // the place in skyLight, shadows and grains
out vec3 way;               // from the eye; 1 long where the fog is thick
out float facing, towards;  // the parts of `way` that lead straight towards the surface, and towards the sun
out float cover, soaked;
flat out vec3 outline;  // makes characters stand out
flat out float opacity, smoothness, fading, glowing;
flat out int skin;

// Burning objects turn black, then they disappear at once. Returns how much isn't charred.
float Burn(float burn) {
  if (burn > 0.3) gl_Position = vec4(2, 2, 2, 1);
  return burn == 0 ? 1 : 1 - smoothstep(-0.5, 0.2, burn);
}

void SetColors(vec3 tint, vec3 blood, int flags) {
  cover = smoothstep(0.1, 0.4, color.a);  // the rest is blood
  ground = mix(blood, color.rgb * tint, cover);
  first = texelFetch(objects, object + 1).rgb * tint;
  second = texelFetch(objects, object + 2).rgb * tint;
  skin = color.a < 0.75 ? flags & 63 : 0;
}

void SetLight(vec3 side, bool shaded) {
  float sun = dot(side, sunDirection), lit = max(sun, 0);
  open = mix(ambientGround, ambientSky, side.y * 0.5 + 0.5) * (0.9 + 0.22 * sun);
  open += sunColor * ambientGround * (0.16 - 0.16 * side.y);
  direct = sunColor * lit;
  inShadows = shaded ? (toShadow * vec4(place + side * 0.05, 1)).xyz * 0.5 + 0.5 : vec3(0);
  soaked = 0.3 * wet * max(side.y, 0);
  inGrid = shadeSize.x > 0 ? (place + side * 0.5 - shadeFrom) / shadeSize : vec3(-1);
}

void SetView(vec3 side) {
  vec3 look = normalize(place - eye);
  way = (place - eye) * max(fog.w, 0.0001);
  facing = -dot(way, side);
  towards = dot(way, sunDirection);
  mirrored = SkyAt(reflect(look, side));
  haze = mix(fog.rgb, SkyAt(look), 0.35);
}

void main() {
  Stand();
  vec4 tint = texelFetch(objects, object), nature = texelFetch(objects, object + 3);
  int flags = int(texelFetch(objects, object + 2).w);
  bool figure = (flags & 512) != 0;
  float left = Burn(nature.z);
  opacity = tint.a;
  smoothness = nature.x;
  outline = figure ? ambientSky * (0.4 * left) : vec3(0);
  fading = figure ? 0.6 : 1;  // distant characters stay visible

  vec3 side = normalize(normal);
  SetColors(tint.rgb * left, vec3(0.1, 0.003, 0.003) * left, flags);
  SetLight(side, (flags & 256) == 0);
  SetView(side);
  glowing = nature.w * 2;
  inGrains = vec3(Flat((flags & 64) != 0 ? place : own, normal) / kGrainSize, texelFetch(objects, object + 1).w);
}
)";

// `way` changes evenly along a surface, but its length doesn't, so the length is taken here.
// Dividing `facing` and `towards` by it turns them into cosines; the least density of 0.0001 in
// SetView() keeps it above zero without fog. Lamps are stored as square roots, hence the squaring.
// Two shadow look-ups add up to 2 in full sun, times 0.3 + 0.2 in the open makes 1, and 0.6 under
// a roof, as in kSurface. A grain of 0.5 leaves the colour as it is. `cover` keeps skins from
// being painted over blood. Wetness starts where more than 0.6 of the sky is open.
const char* const solid_shaders::kSimple = R"(
uniform sampler3D skyLight;  // and that of lamps; outside it, there are neither roofs nor lamps
uniform float brightest;
uniform sampler2DShadow shadows;
uniform vec3 apart;  // smooths the edges of shadows
uniform sampler2DArray grains;

in vec3 own, ground, first, second, open, direct, mirrored, haze, inGrid, inShadows, inGrains, way;
in float facing, towards, cover, soaked;
flat in vec3 outline;
flat in float opacity, smoothness, fading, glowing;
flat in int skin;
out vec4 seen;

void main() {
  vec3 surface = ground;
  if (painted && skin > 0) surface = mix(ground, Painted(skin, own, ground, first, second), cover);
  surface *= texture(grains, inGrains).r * 2;
  vec4 there = texture(skyLight, inGrid);
  vec3 light = open * there.a + there.rgb * there.rgb * brightest + glowing;
  float lit = texture(shadows, inShadows + apart) + texture(shadows, inShadows - apart);
  light += direct * (lit * (0.3 + 0.2 * there.a));
  light *= 1 - soaked * clamp(there.a * 2.5 - 1.5, 0, 1);  // dry under roofs

  float thick = length(way), mist = (1 - exp(-thick * sqrt(thick))) * fading;
  float aslant = 1 - max(facing / thick, 0), square = aslant * aslant;
  float shine = (0.04 + square * square * smoothness) * smoothness;
  vec3 result = surface * light + mirrored * (shine * there.a) + outline * square;
  float hides = opacity < 1 ? max(opacity, shine) : 1;
  vec3 air = haze + Haze(towards / thick);  // the ground's corners are too far apart to calculate this there
  seen = vec4(OnScreen(mix(result, air, mist)) * hides, hides);
}
)";

// Needs no vertex buffer, just four vertices drawn as a triangle strip: the numbers 0 to 3 become
// (0, 0), (1, 0), (0, 1) and (1, 1). Its depth is in the middle of the range, not at the far end
// as in kSkyVertex, so a depth test would hide parts of it behind nearer things.
const char* const solid_shaders::kWhole = R"(
out vec2 at;
void main() {
  at = vec2(gl_VertexID & 1, gl_VertexID >> 1);
  gl_Position = vec4(at * 2 - 1, 0, 1);
}
)";

// Three vertices form one triangle with the corners (-1, -1), (3, -1) and (-1, 3), which covers
// the whole picture without a seam. `direction` changes evenly across it, so it must be normalized
// for each pixel, not here. With forward 1 long, a picture 90 degrees wide needs a `right` that is
// 1 long, too. The depth is that of the far end, so a test that only lets smaller values pass
// would reject the sky in a buffer cleared to 1. The block is named `sky` because its members
// would otherwise clash with the uniforms of the same names.
const char* const solid_shaders::kSkyVertex = R"(
uniform vec3 forward, right, up;  // right and up are as long as half the picture is wide and high
uniform float seconds, clouds;
out vec3 direction;
out Sky {
  flat vec3 skyColor, horizonColor, groundColor, sunColor, sunDirection;
  flat float seconds, clouds;
} sky;

void main() {
  sky.skyColor = skyColor, sky.horizonColor = horizonColor, sky.groundColor = groundColor;
  sky.sunColor = sunColor, sky.sunDirection = sunDirection;
  sky.seconds = seconds, sky.clouds = clouds;
  vec2 corner = vec2(gl_VertexID == 1 ? 3 : -1, gl_VertexID == 2 ? 3 : -1);
  direction = forward + right * corner.x + up * corner.y;
  gl_Position = vec4(corner, 1, 1);
}
)";

// Without a name for the block as a whole, its members can be used like the uniforms in kColors,
// so kAir works unchanged with either; both together would declare the names twice. Types, names
// and order must match the block in kSkyVertex, or the program doesn't link. `flat` loses nothing,
// since the three vertices pass on equal values.
const char* const solid_shaders::kSkyColors = R"(
in Sky {
  flat vec3 skyColor, horizonColor, groundColor, sunColor, sunDirection;
  flat float seconds, clouds;
};
)";

// The clouds lie on a flat layer, which look.xz / (look.y + 0.3) finds. The 0.3 keeps it from
// stretching endlessly: near the horizon, at 0.01, the factor is 1.7 / 0.31 = 5.5 instead of 170.
// The shares in Cover() add up to 1. A second look-up 0.16 towards the sun tells which side is
// lit: where the cover gets thinner that way, it is bright. The 1e-4 allows for a sun straight
// above, whose flat direction can't be normalized. With clouds at 1, `from` falls from 0.52 to
// -0.08, which closes nearly the whole sky, and the sun's disc and haze vanish.
const char* const solid_shaders::kSky = R"(
in vec3 direction;
out vec4 seen;

float Chance(vec2 p) {
  p = fract(p * vec2(0.1031, 0.1137));
  p += dot(p, p.yx + 33.33);
  return fract((p.x + p.y) * p.x * 17.0);
}
float Cloud(vec2 p) {
  vec2 cell = floor(p), at = fract(p);
  at = at * at * (3 - 2 * at);
  return mix(mix(Chance(cell), Chance(cell + vec2(1, 0)), at.x),
             mix(Chance(cell + vec2(0, 1)), Chance(cell + vec2(1, 1)), at.x), at.y);
}
float Cover(vec2 p) {
  const mat2 kTurn = mat2(1.6, 1.2, -1.2, 1.6);  // twice as fine, and rotated, so that no rows are visible
  vec2 finer = kTurn * p, finest = kTurn * finer;
  return Cloud(p) * 0.54 + Cloud(finer) * 0.28 + Cloud(finest) * 0.18;
}

void main() {
  vec3 look = normalize(direction);
  vec3 light = SkyAt(look);
  float towardsSun = max(dot(look, sunDirection), 0);
  if (look.y > 0.01) {
    vec2 at = look.xz / (look.y + 0.3) * 1.7 + seconds * 0.004;
    float cover = Cover(at), behind = Cover(at + normalize(sunDirection.xz + 1e-4) * 0.16);
    float bright = smoothstep(-0.12, 0.2, cover - behind);  // the side that faces the sun
    float from = 0.52 - clouds * 0.6, soft = mix(0.24, 0.07, bright) + clouds * 0.15;
    float closed = smoothstep(from, from + soft, cover);
    vec3 white = vec3(dot(horizonColor, vec3(0.36))) + sunColor * 0.36;
    vec3 cloud = mix(mix(horizonColor, skyColor, 0.25), white, 0.25 + 0.75 * bright);
    cloud = mix(cloud, horizonColor * (0.35 + 0.75 * cover), clouds);  // storm clouds are dark below
    light = mix(light, cloud, closed * smoothstep(0.02, 0.3, look.y) * mix(0.85, 0.95, clouds));
  }
  vec3 sun = sunColor * (pow(towardsSun, 900) * 6 + pow(towardsSun, 24) * 0.12);
  light += (sun + Haze(towardsSun)) * (1 - clouds);
  seen = vec4(OnScreen(light), 1);
}
)";
