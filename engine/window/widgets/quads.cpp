/*
 * Collects quads in the order in which they are added and draws them above each other with few
 * changes of program and texture. Neighbours that can share both form a run, a range of the quad
 * list that is drawn with one call. Begin() must set the screen size first, because Add() uses it
 * to drop everything below a quad that hides the whole screen. Draw() fills the buffer once, draws
 * the runs and empties both lists.
 */
#include "engine/window/widgets/quads.h"

namespace {

// Makes the four corners from gl_VertexID, so the attributes describe whole quads. The quad grows
// by its softness on each side: 100 pixels with a softness of 1 run from -0.01 to 1.01. The
// texture position grows with it, and the inset source area keeps it from reading neighbours in
// the atlas. Plain quads take no samples, and pictures with their own edges take one.
constexpr const char* kQuadVertex = R"(
layout(location = 0) in vec2 corner;
layout(location = 1) in vec2 right;
layout(location = 2) in vec2 up;
layout(location = 3) in vec4 source;
layout(location = 4) in float layer;
layout(location = 5) in vec4 top;
layout(location = 6) in vec4 bottom;
layout(location = 7) in vec4 clip;
layout(location = 8) in vec4 edge;  // radius, softness, border, turn
uniform vec2 screen;
uniform sampler2DArray atlas;
uniform sampler2D own;
uniform bool saves;  // draws with the processor, for which each sample takes as long as all the rest

out vec2 texel;
out vec4 color;
out vec2 place;  // from the middle, in pixels
flat out vec2 reach;
flat out vec4 sourceArea;
flat out float sourceLayer;
flat out vec4 clipArea;
flat out vec4 edges;
flat out int samples;

void main() {
  vec2 share = vec2(gl_VertexID & 1, gl_VertexID >> 1);
  vec2 size = vec2(length(right), length(up));
  vec2 beyond = vec2(edge.y) / max(size, vec2(0.001));  // room for the soft edge
  share = mix(-beyond, 1.0 + beyond, share);
  vec2 point = corner + right * share.x + up * share.y;
  gl_Position = vec4(point / screen * 2.0 - 1.0, 0.0, 1.0);
  texel = mix(source.xy, source.zw, share);
  color = mix(bottom, top, share.y);
  place = (share - 0.5) * size;
  reach = size / 2.0;
  vec2 texels = vec2(layer < -1.5 ? textureSize(own, 0) : textureSize(atlas, 0).xy);
  vec2 inset = 0.5 / texels;
  sourceArea = vec4(min(source.xy, source.zw) + inset, max(source.xy, source.zw) - inset);
  sourceLayer = layer;
  clipArea = clip;
  edges = edge;
  bool shrinks = any(greaterThan(abs(source.xy - source.zw) * texels, size * 1.25));
  samples = layer > -1.5 && layer < 0.0 ? 0 : edge.y == 0.0 || (saves && !shrinks) ? 1 : 4;
}
)";

// Cover() measures the distance to a rounded rectangle, negative inside, and fades around the
// edge: with a softness of 10, the cover is 1 at 5 pixels inside, 0.5 at the edge and 0 at 5
// pixels outside. A border keeps only a strip inside the edge. Shown() turns the angle into a
// share that starts at the top, so a point straight to the right has 0.25.
constexpr const char* kQuadFragment = R"(
in vec2 texel;
in vec4 color;
in vec2 place;
flat in vec2 reach;
flat in vec4 sourceArea;
flat in float sourceLayer;
flat in vec4 clipArea;
flat in vec4 edges;
flat in int samples;
uniform sampler2DArray atlas;
uniform sampler2D own;
out vec4 result;

vec4 Sample(vec2 at) {
  at = clamp(at, sourceArea.xy, sourceArea.zw);
  bool isOwn = readsOwn && (!readsAtlas || sourceLayer < -1.5);
  return isOwn ? texture(own, at) : texture(atlas, vec3(at, sourceLayer));
}

// Returns the mean of four places in each pixel, for pictures that are drawn much smaller than they are. A
// processor would calculate both sides of a branch, but it leaves a loop early, if the loop ends with a check.
vec4 Picture() {
  if (!(readsAtlas || readsOwn) || samples == 0) return vec4(1.0);
  vec2 x = dFdx(texel) * 0.25, y = dFdy(texel) * 0.25;
  vec4 sum = vec4(0.0);
  for (int i = 0;;) {
    sum += Sample(samples == 1 ? texel : texel + x * float((i & 1) * 2 - 1) + y * float((i & 2) - 1));
    if (++i >= samples) break;
  }
  return sum / float(samples);
}

float Cover() {
  if (edges.y == 0.0) return 1.0;
  vec2 beyond = abs(place) - reach + edges.x;
  float distance = length(max(beyond, 0.0)) + min(max(beyond.x, beyond.y), 0.0) - edges.x;
  if (edges.z > 0.0) distance = abs(distance + edges.z / 2.0) - edges.z / 2.0;
  return clamp(0.5 - distance / edges.y, 0.0, 1.0);
}

float Shown() {
  if (any(lessThan(gl_FragCoord.xy, clipArea.xy)) || any(greaterThan(gl_FragCoord.xy, clipArea.zw))) return 0.0;
  if (edges.w >= 1.0) return 1.0;
  float turn = atan(-place.x, -place.y) / 6.2831853 + 0.5;
  return turn < edges.w ? 1.0 : 0.0;
}

void main() {
  vec4 picture = Picture();
  if (sourceLayer < -2.5) picture.rgb = vec3(dot(picture.rgb, vec3(0.3, 0.59, 0.11)));
  result = vec4(color.rgb * color.a, color.a) * picture * Cover() * Shown();
  if (result.a == 0.0) discard;
}
)";

// There are two units because the atlas is bound once for all runs, while own textures change
// between them.
constexpr int kAtlasUnit = 0, kOwnUnit = 1;
constexpr float kLarge = 10'000;  // pixels; drawing a smaller quad takes less time than starting another run

std::uint8_t Byte(float share) {
  return static_cast<std::uint8_t>(std::lround(Clamp01(share) * 255));
}

}

Bytes4::Bytes4(const Color& color) : r(Byte(color.r)), g(Byte(color.g)), b(Byte(color.b)), a(Byte(color.a)) {}

Quads::Quads() {
  for (const Source source : {Source::None, Source::Atlas, Source::Own}) {
    const bool readsOwn = source == Source::Own,
               readsAtlas = source == Source::Atlas || (readsOwn && !saves_);
    GpuProgram& program = programs_[static_cast<std::size_t>(source)];
    program = {kQuadVertex, ShaderConstant("readsAtlas", readsAtlas) + ShaderConstant("readsOwn", readsOwn) +
                                kQuadFragment};
    program.Use();
    program.Set("atlas", kAtlasUnit);
    program.Set("own", kOwnUnit);
    program.Set("saves", saves_ ? 1 : 0);
  }
}

// Whether a quad covers the whole screen, such as the picture of a loading screen.
bool Quads::Hides(const Quad& quad) const {
  const Vec2 end = quad.corner + quad.right + quad.up;
  const bool isWhole = quad.corner.x <= 0 && quad.corner.y <= 0 && end.x >= screen_.x && end.y >= screen_.y &&
                       quad.right.y == 0 && quad.up.x == 0 && quad.clip.x <= 0 && quad.clip.y <= 0 &&
                       quad.clip.z >= screen_.x && quad.clip.w >= screen_.y;
  const bool isOpaque = (quad.layer == Quad::kPlain || quad.hasOpaquePicture) && quad.top.a == 255 &&
                        quad.bottom.a == 255 && quad.radius == 0 && quad.border == 0 && quad.turn >= 1;
  // A softness of 1 still hides everything: the middle of a pixel at the screen's edge is half a
  // pixel inside, where the cover is 0.5 + 0.5 = 1.
  return isWhole && isOpaque && quad.softness <= 1;
}

// Whether the last run can also draw this quad.
bool Quads::Continues(const Quad& quad, Source needed, const GpuTexture* own) const {
  if (runs_.empty()) return false;
  const Run& last = runs_.back();
  // A run binds a single texture of its own, so a different one needs a new run.
  if (own && last.own && own != last.own) return false;
  // A processor reads a picture for each quad of a program that can read one, which takes most of its time.
  const bool isSmall = glm::length(quad.right) * glm::length(quad.up) < kLarge;
  // Otherwise, a graphics card continues with any quad, since Add() raises the run's program to
  // one that reads all its pictures. On a processor, a plain quad joins a run with pictures only
  // below 10,000 square pixels, so 100 by 100 already starts another.
  return !saves_ || last.source == needed || (needed == Source::None && isSmall);
}

void Quads::Add(const Quad& quad, const GpuTexture* own) {
  // Both lists are cleared together, because runs store indices into the quads.
  if (Hides(quad)) quads_.clear(), runs_.clear();
  const Source needed = own ? Source::Own : quad.layer < 0 ? Source::None : Source::Atlas;
  if (!Continues(quad, needed, own)) runs_.push_back({needed, own, quads_.size()});
  Run& run = runs_.back();
  // Relies on the order of Source: a later program must be able to draw what the run already
  // contains.
  run.source = std::max(run.source, needed);
  if (own) run.own = own;
  quads_.push_back(quad);
}

void Quads::Draw(const Atlas& atlas) {
  if (quads_.empty()) return;
  buffer_.Fill(quads_);
  atlas.Use(kAtlasUnit);
  glDisable(GL_DEPTH_TEST);
  glDisable(GL_CULL_FACE);
  glEnable(GL_BLEND);
  // The shader's colours are already multiplied by their opacity, so they are added as they are.
  glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  for (std::size_t i = 0; i < runs_.size(); ++i) {
    DrawRun(runs_[i], i + 1 < runs_.size() ? runs_[i + 1].first : quads_.size());
  }
  quads_.clear();
  runs_.clear();
}

void Quads::DrawRun(const Run& run, std::size_t end) {
  if (run.own) run.own->Use(kOwnUnit);
  const GpuProgram& program = programs_[static_cast<std::size_t>(run.source)];
  program.Use();
  program.Set("screen", screen_);
  // The last entry reads four floats, so radius, softness, border and turn must stay next to each
  // other in Quad. The locations must match those in the vertex shader.
  shape_.Read(buffer_, sizeof(Quad),
              {{0, 2, GL_FLOAT, offsetof(Quad, corner)},
               {1, 2, GL_FLOAT, offsetof(Quad, right)},
               {2, 2, GL_FLOAT, offsetof(Quad, up)},
               {3, 4, GL_FLOAT, offsetof(Quad, source)},
               {4, 1, GL_FLOAT, offsetof(Quad, layer)},
               {5, 4, GL_UNSIGNED_BYTE, offsetof(Quad, top)},
               {6, 4, GL_UNSIGNED_BYTE, offsetof(Quad, bottom)},
               {7, 4, GL_FLOAT, offsetof(Quad, clip)},
               {8, 4, GL_FLOAT, offsetof(Quad, radius)}},
              true, run.first);
  shape_.Draw(GL_TRIANGLE_STRIP, 4, static_cast<int>(end - run.first));
}
