/*
 * Turns lines, particle effects and bird flocks into a flat list of bars and dots, and draws those
 * that a camera sees as instances of one strip with four corners. Begin() empties the lists, the
 * Add() calls then append sparks and note their range as a source, and Draw() picks the visible
 * sources, sorts them and uploads their sparks. Draw() leaves the list of sparks and sources as it
 * was, so several cameras can share one filling. It sets neither blending nor depth testing, so
 * the caller must have done that.
 */
#include "engine/window/world/sparks.h"

#include "engine/picture/air.h"
#include "engine/time/time.h"

namespace {

// The vertices need no buffer of their own: numbers 0 to 3 give the corners (-1,-1), (1,-1),
// (-1,1) and (1,1). A bar is turned around its axis to face the eye. If it has no length, or
// points straight at the eye, the cross product vanishes and can't be normalized, so a dot is
// drawn instead.
constexpr const char* kSparkVertex = R"(
uniform mat4 toScreen;
uniform vec3 eye, right, up;
layout(location = 0) in vec3 from;
layout(location = 1) in vec3 to;
layout(location = 2) in float width;
layout(location = 3) in vec4 color;
layout(location = 4) in float softness;
layout(location = 5) in float trail;  // how far a bar fades towards its start
out vec2 at;
out vec4 light;
out float blur, height, heat;

void main() {
  vec2 corner = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2 - 1;
  vec3 along = to - from, middle = (from + to) / 2, end = corner.y < 0 ? from : to;
  float reach = width / 2;
  // Keeps bullets that pass close to the eye from looking like beams.
  if (trail > 0) reach = min(reach, length(end - eye) * 0.0035);
  vec3 across = cross(along, middle - eye);
  bool dot = length(across) < 1e-6;
  vec3 place = dot ? from + (right * corner.x + up * corner.y) * width / 2
                   : middle + along / 2 * corner.y + normalize(across) * corner.x * reach;
  at = dot ? corner : vec2(corner.x, 0);
  light = color * (dot || corner.y > 0 ? 1 : 1 - trail), blur = softness;
  height = dot ? corner.y : 0, heat = color.a > 0 ? 0 : dot ? 0.1 : 0.4;
  gl_Position = toScreen * vec4(place, 1);
  if (dot) {  // has the depth of its front, so that the ground and walls don't cut off smoke
    vec4 front = toScreen * vec4(from - normalize(from - eye) * width * 0.7, 1);
    gl_Position.z = front.z / max(front.w, 0.01) * gl_Position.w;
  }
}
)";

constexpr const char* kSparkFragment = R"(
in vec2 at;
in vec4 light;
in float blur, height, heat;
out vec4 seen;
void main() {
  seen = light * smoothstep(1.0, 1 - max(blur, 0.05), length(at));
  seen.rgb *= 1 + 0.3 * height * light.a;                                    // smoke is lighter at the top
  seen.rgb += dot(seen.rgb, vec3(heat)) * smoothstep(0.5, 0.0, length(at));  // fire is hotter inside
}
)";

constexpr float kGravity = 9.81f;
constexpr float kWing = 0.35f;  // metres
constexpr Vec3 kFeathers{0.16f, 0.17f, 0.2f};
constexpr float kSwing = 1.6f;                    // average radians per second of a swaying particle
constexpr float kFadeIn = 0.1f, kFadeOut = 0.5f;  // shares of a particle's life

// A random number from 0 to 1, always the same for the same input.
float Chance(std::uint32_t number) {
  number = (number ^ (number >> 16)) * 0x7feb352d;
  number = (number ^ (number >> 15)) * 0x846ca68b;
  // Keeps 24 bits, which a float holds exactly, so the result can't exceed 1.
  return static_cast<float>((number ^ (number >> 16)) & 0xffffff) / 0xffffff;
}

// Rain surrounds the viewer. When the viewer moves, drops that leave the area on one side return on the
// other.
Vec3 Column(Vec3 chance, Vec3 area, Vec3 eye) {
  const auto from = [&](int axis) {
    // The result is an offset from the eye. With an area 20 wide and a chance of 0.5, an eye at 0
    // gives 0 and an eye at 4 gives -4, so the drop stays at 0 in the world. An eye at 11 gives
    // 0.95 after the floor, thus an offset of 9, and the drop reappears at 20.
    const float wide = std::max(area[axis], 0.01f), at = chance[axis] - eye[axis] / wide;
    return (at - std::floor(at) - 0.5f) * wide;
  };
  return {from(0), 0, from(2)};
}

}

Sparks::Sparks() : program_(kSparkVertex, kSparkFragment) {
  // The locations must match those in kSparkVertex. The values advance once per spark, not per
  // vertex.
  shape_.Read(buffer_, sizeof(Spark),
              {{0, 3, GL_FLOAT, offsetof(Spark, from)},
               {1, 3, GL_FLOAT, offsetof(Spark, to)},
               {2, 1, GL_FLOAT, offsetof(Spark, width)},
               {3, 4, GL_FLOAT, offsetof(Spark, color)},
               {4, 1, GL_FLOAT, offsetof(Spark, softness)},
               {5, 1, GL_FLOAT, offsetof(Spark, trail)}},
              true);
}

void Sparks::Begin() {
  sparks_.clear();
  sources_.clear();
}

void Sparks::Add(const Renderer& renderer) {
  const std::size_t first = sparks_.size();
  if (const auto* line = dynamic_cast<const Line*>(&renderer)) {
    AddLine(*line);
  } else if (dynamic_cast<const ParticleRenderer*>(&renderer)) {
    const Particles* particles = renderer.Get<Particles>();
    if (particles && renderer.Seen()) AddParticles(*particles, renderer);
  }
  EndSource(renderer.WorldBounds(), renderer.Owner().layer, first);
}

void Sparks::EndSource(const Bounds& bounds, int layer, std::size_t first) {
  if (sparks_.size() > first) sources_.push_back({bounds, layer, first, sparks_.size() - first});
}

// Each bird circles at its own height and speed. Some rest on the landing places until they are scared.
void Sparks::Add(const BirdFlock& flock) {
  const std::size_t first = sparks_.size();
  const Vec3 centre = flock.Owner().Position();
  const auto seconds = static_cast<float>(Time::Now());
  const int resting = flock.LastFright().count == 0 ? static_cast<int>(flock.landingPlaces.size()) : 0;
  for (int i = 0; i < flock.birds; ++i) {
    const auto number = static_cast<std::uint32_t>(i) * 4;
    // Birds beyond the number of landing places fly, and so does one whose place is null.
    const SceneObject* perch = i < resting ? flock.landingPlaces[i].Get() : nullptr;
    const float around = seconds * (0.25f + 0.2f * Chance(number)) + 2 * kPi * Chance(number + 1);
    const Vec3 reach = flock.area / 2.0f * (0.4f + 0.6f * Chance(number + 2));
    const Vec3 place = perch ? perch->Position()
                             : centre + Vec3(std::cos(around), 0, std::sin(around)) * reach +
                                   kUp * flock.area.y * (Chance(number + 3) - 0.5f);
    // Points from the centre towards the bird, roughly across its path, so the wings stretch out
    // to both sides.
    const Vec3 side{std::cos(around), 0, std::sin(around)};
    const float beat = perch ? -0.8f : std::sin(seconds * 9 + around * 5) * 0.7f;
    for (const float wing : {-1.0f, 1.0f}) {
      const Vec3 tip = place + (side * wing + kUp * beat) * kWing;
      sparks_.push_back({place, tip, kWing * 0.4f, {kFeathers, 1}, 0.1f});
    }
  }
  EndSource({centre, flock.area}, flock.Owner().layer, first);
}

void Sparks::AddLine(const Line& line) {
  const Vec3 light = Vec3(line.color.r, line.color.g, line.color.b) * line.color.a;
  for (int i = 0; i + 1 < line.PointCount(); ++i) {
    const float share = static_cast<float>(i) / static_cast<float>(line.PointCount());
    Spark spark{line.Point(i), line.Point(i + 1), line.width + line.widening * share};
    spark.color = {light, line.glows ? 0 : line.color.a};
    spark.softness = line.glows ? 1 : 0.3f;
    spark.trail = line.glows ? 0.9f : 0;
    sparks_.push_back(spark);
  }
}

// The position of a particle depends only on its number and age, so nothing is stored between frames.
void Sparks::AddParticles(const Particles& particles, const Renderer& renderer) {
  const Particles::Look& look = particles.look;
  const SceneObject& owner = particles.Owner();
  const float age = particles.Age(), life = std::max(look.lifetime, 0.01f);
  if (age <= 0 && look.atOnce == 0) return;
  const Material* material = renderer.SharedMaterial().get();
  const float glow = material ? Clamp01(material->GetFloat("_Glow")) : 0;
  const auto seed = static_cast<std::uint32_t>(particles.Starts()) * 7919;

  const auto add = [&](std::uint32_t number, float bornAt) {
    const float own = age - bornAt;
    if (own < 0 || own > life) return;
    // A particle owns eight inputs, and 0 to 7 are all taken below. A ninth would repeat the first
    // of the next particle.
    const auto chance = [&](std::uint32_t which) { return Chance(seed + number * 8 + which); };
    // Without the root, directions would crowd in the middle of the cone. A chance of 0.25 gives
    // half the spread.
    const float share = own / life, away = look.spread * std::sqrt(chance(0));
    const Vec3 share3{chance(1), chance(2), chance(3)};
    const Vec3 start = look.weather ? Vec3(0) : (share3 - 0.5f) * look.area;
    const Quat turn = AngleAxis(360 * chance(4), kForward) * AngleAxis(away, kRight);
    const Vec3 speed = turn * kForward * look.speed * (0.7f + 0.6f * chance(5));
    // The present position and rotation of the owner apply to the whole flight, so living
    // particles move along with it. For weather, Column() evens out its sideways moves.
    Vec3 place = owner.Position() + owner.Rotation() * (start + speed * own);
    place.y -= kGravity * look.gravity * own * own / 2;
    if (look.sway > 0) {
      const float swing = own * kSwing * (0.6f + 0.8f * chance(7)) + 2 * kPi * chance(6);
      place += Vec3(std::sin(swing), std::sin(swing * 1.7f) * 0.4f, std::cos(swing * 0.8f)) * look.sway;
    }
    if (look.weather) {
      place += Column(share3, look.area, owner.Position());
      if (Air::Current().roofs.IsAbove(place)) return;
    }
    // A speed of 10 and a streak of 0.05 give a bar of half a metre. A streak of 0 puts both ends
    // at one point, which the shader draws as a dot.
    const Vec3 from = place - owner.Rotation() * speed * look.streak;
    const float fading = look.weather ? 1 : std::min({1.0f, share / kFadeIn, (1 - share) / kFadeOut});
    // A burst starts at full opacity. A steady stream fades in and out: a share of 0.05 gives 0.5,
    // and so does a share of 0.75.
    const float opacity = look.color.a * (look.atOnce > 0 ? std::min(1.0f, (1 - share) / kFadeOut) : fading);
    const Vec3 light = Vec3(look.color.r, look.color.g, look.color.b) * opacity;
    const float width = Lerp(look.size, look.sizeAtEnd, share) * (0.8f + 0.4f * chance(6));
    // Dense particles have a sharper edge.
    const float softness = glow > 0 ? 0.95f : Lerp(0.95f, 0.5f, look.color.a);
    const float trail = look.weather || glow > 0 ? 0.7f : 0;
    sparks_.push_back({from, place, width, {light, opacity * (1 - glow)}, softness, trail});
  };

  const auto most = static_cast<std::uint32_t>(std::max(particles.maximum, 0));
  for (std::uint32_t i = 0;
       i < std::min<std::uint32_t>(most, static_cast<std::uint32_t>(std::max(look.atOnce, 0))); ++i)
    add(i, 0);
  if (!(look.perSecond > 0)) return;
  // Once an effect that doesn't loop has lasted its duration, the last number stands still, and
  // the remaining particles age until add() drops them.
  const float emitted = look.loops ? age : std::min(age, look.duration);
  const auto last = static_cast<std::uint32_t>(emitted * look.perSecond);
  // An upper limit for the particles that live at once. With 10 per second, a life of 2 and an age
  // of 5 it is 21, and the loop runs from 29 to 50. Number 29 was born at 2.9 and is already too
  // old, so add() drops it.
  const auto alive = static_cast<std::uint32_t>(life * look.perSecond) + 1;
  // If there are too many, leave some out evenly.
  const float shown = static_cast<float>(most) / static_cast<float>(alive);
  for (std::uint32_t i = last > alive ? last - alive : 0; i <= last; ++i) {
    // The choice depends on the particle's number and not on the time, so particles don't flicker
    // between frames. Adding 100,000 keeps their chances apart from those of the burst.
    if (shown >= 1 || Chance(i * 31 + 7) < shown) add(i + 100'000, static_cast<float>(i) / look.perSecond);
  }
}

void Sparks::Draw(const Camera& camera, const Eye& eye) {
  const View view = camera.CurrentView();
  order_.clear(), seen_.clear();
  for (std::size_t i = 0; i < sources_.size(); ++i) {
    if (camera.Sees(view, sources_[i].bounds, sources_[i].layer))
      order_.emplace_back(-glm::dot(sources_[i].bounds.centre - eye.place, eye.forward), i);
  }
  if (order_.empty()) return;
  // The depth is stored negated, so the farthest source comes first. Only whole sources are
  // sorted; sparks within one keep the order in which they were added.
  std::sort(order_.begin(), order_.end());
  for (const auto& [depth, source] : order_) {
    const auto first = sparks_.begin() + static_cast<std::ptrdiff_t>(sources_[source].first);
    seen_.insert(seen_.end(), first, first + static_cast<std::ptrdiff_t>(sources_[source].count));
  }
  buffer_.Fill(seen_);
  program_.Use();
  program_.Set("toScreen", eye.toScreen);
  program_.Set("eye", eye.place);
  program_.Set("right", eye.right);
  program_.Set("up", eye.up);
  shape_.Draw(GL_TRIANGLE_STRIP, 4, static_cast<int>(seen_.size()));
}
