/*
 * Finds the ground below each character with a ray, and later draws a dark disc there that fades
 * towards its edge. Begin() empties the list, Add() puts in the characters that qualify, and
 * Draw() picks those that one camera sees, so it can run for several cameras on the same list. It
 * needs the shadow map as well, because a disc in real shade must be fainter, or the ground there
 * would be darkened twice.
 */
#include "engine/window/world/soft_shadows.h"

#include "engine/physics/casts.h"
#include "engine/picture/quality.h"
#include "engine/window/world/surfaces.h"

namespace {

// Metres. A character less than twice kStands high is lying on the ground.
constexpr float kStands = 0.6f, kHighest = 3, kLift = 0.02f;
// Darkness at the centre; 1 is black. The second one is for worlds in which buildings cast real shadows.
constexpr float kDepth = 0.6f, kDepthBesideReal = 0.35f;

constexpr const char* kVertex = R"(
uniform mat4 toScreen, toShadow;
layout(location = 0) in vec3 place;
layout(location = 1) in vec3 normal;
layout(location = 2) in float depth;
out vec2 at;
out vec3 inShadows;
flat out float darkness;

const float kRadius = 0.65;  // metres

void main() {
  at = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2 - 1;
  vec3 aside = normalize(cross(normal, vec3(0, 0, 1)));
  vec3 corner = place + (aside * at.x + cross(aside, normal) * at.y) * kRadius;
  inShadows = (toShadow * vec4(corner, 1)).xyz * 0.5 + 0.5;
  darkness = depth;
  gl_Position = toScreen * vec4(corner, 1);
}
)";

// The corners of the square are farther than 1 from its centre, where smoothstep() has already
// reached 1, so the disc ends round. Halfway out, half of the darkness is left.
constexpr const char* kFragment = R"(
uniform sampler2DShadow shadows;
in vec2 at;
in vec3 inShadows;
flat in float darkness;
out vec4 seen;

const float kInShade = 0.5;  // share of the darkness that remains in a real shadow

void main() {
  float share = mix(kInShade, 1, texture(shadows, inShadows));
  seen = vec4(0, 0, 0, darkness * share * (1 - smoothstep(0.0, 1.0, length(at))));
}
)";

bool HasRealShadows() {
  return Quality::Shared().shadows != Quality::Shadows::Off;
}

}

SoftShadows::SoftShadows() : program_(kVertex, kFragment) {
  shape_.Read(buffer_, sizeof(Disc),
              {{0, 3, GL_FLOAT, offsetof(Disc, place)},
               {1, 3, GL_FLOAT, offsetof(Disc, normal)},
               {2, 1, GL_FLOAT, offsetof(Disc, depth)}},
              true);
}

void SoftShadows::Add(const Renderer& renderer) {
  // With simple surfaces, characters get a disc even if real shadows are turned on, though a
  // fainter one.
  const bool castsReal = HasRealShadows() && !Surfaces::AreSimple();
  if (castsReal || !dynamic_cast<const SkinnedRenderer*>(&renderer)) return;
  if (renderer.values.GetFloat("_Burn") > kBurnt) return;
  const Bounds figure = renderer.WorldBounds();
  if (figure.reach.y < kStands) return;
  const auto ground = Physics::Ray(figure.centre, -kUp, kHighest, {LayerBit(0), false, {}});
  if (!ground) return;
  // The distance counts from the middle of the figure. Without real shadows, a middle 0.9 m above
  // the ground gives 0.6 * (1 - 0.9 / 3) = 0.42; at 1.9 m, in a jump, 0.22 is left.
  const float depth = (HasRealShadows() ? kDepthBesideReal : kDepth) * (1 - ground->distance / kHighest);
  shadows_.push_back(
      {{ground->point + ground->normal * kLift, ground->normal, depth}, figure, renderer.Owner().layer});
}

void SoftShadows::Draw(const Camera& camera, const Eye& eye, const ShadowMap& shadows) {
  const View view = camera.CurrentView();
  seen_.clear();
  for (const SoftShadow& shadow : shadows_) {
    if (camera.Sees(view, shadow.figure, shadow.layer)) seen_.push_back(shadow.disc);
  }
  if (seen_.empty()) return;
  buffer_.Fill(seen_);
  program_.Use();
  program_.Set("toScreen", eye.toScreen);
  shadows.Set(program_, 0);
  shape_.Draw(GL_TRIANGLE_STRIP, 4, static_cast<int>(seen_.size()));
}
