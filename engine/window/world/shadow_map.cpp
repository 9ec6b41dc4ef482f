#include "engine/window/world/shadow_map.h"

#include "engine/window/world/solid_shaders.h"

namespace {

constexpr float kFarthestCaster = 120;  // metres towards the sun; objects farther away cast no shadow
constexpr float kSoftness = 1.6f;       // texels
constexpr float kLevelRadius = 45;      // metres around a level's origin
constexpr float kSlopeBias = 1.5f, kLevelSlopeBias = 0.5f;  // texels; keep surfaces from shading themselves
constexpr float kLongestTooth = 3.3f;  // texels; smoothing the longer teeth of jagged edges would blur others
constexpr float kLowestSun = 0.1f;     // sine of its height; below that, shadows would get too long
constexpr int kLevelPixels = 2048;     // in both directions
const glm::mat4 kAllLit{Vec4(0), Vec4(0), Vec4(0), Vec4(0, 0, -1, 1)};  // puts all in front of the casters
constexpr Rect kWholeLevel{1, 1, kLevelPixels - 2, kLevelPixels - 2};   // the pixels at the edge stay lit

bool IsSame(const Bounds& one, const Bounds& other) {
  return one.centre == other.centre && one.reach == other.reach;
}

}

ShadowMap::ShadowMap()
    : program_(std::string(solid_shaders::kCorner) + solid_shaders::kVertex, solid_shaders::kShadow) {
  program_.Use();
  program_.Set("corners", 0);
  program_.Set("objects", 1);
  MakeTexture(16);
}

void ShadowMap::MakeTexture(int side) {
  if (texture_.Width() == side) return;
  texture_ = GpuTexture(side, side, GL_DEPTH_COMPONENT24);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
  GLuint id = 0;
  glGenFramebuffers(1, &id);
  target_ = GpuFramebuffer(id);
  glBindFramebuffer(GL_FRAMEBUFFER, id);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, texture_.Id(), 0);
  glDrawBuffer(GL_NONE);
  glReadBuffer(GL_NONE);
}

// Moves the map in steps of whole texels when the eye moves, so that the edges of shadows don't flicker.
void ShadowMap::Aim(Vec3 middle, Vec3 sunDirection, float radius) {
  radius_ = radius;
  texel_ = 2 * radius_ / static_cast<float>(texture_.Width());
  const glm::mat3 turn(glm::mat3_cast(LookRotation(-sunDirection)));
  centre_ = turn * (glm::round(glm::transpose(turn) * middle / texel_) * texel_);
  const float depth = radius_ + kFarthestCaster;
  const glm::mat4 lens = glm::scale(glm::mat4(1), Vec3(1 / radius_, 1 / radius_, 1 / depth));
  toShadow_ = lens * glm::mat4(glm::transpose(turn)) * glm::translate(glm::mat4(1), -centre_);
}

void ShadowMap::Draw(Solids& solids, const Eye& eye, Vec3 sunDirection, bool wanted) {
  const Quality& quality = Quality::Shared();
  distance_ = 0, toShadow_ = kAllLit, casters_.clear();
  if (!wanted || quality.shadows == Quality::Shadows::Off || !(quality.shadowDistance > 0)) return;
  const bool isWeak = quality.shadowResolution == 0;  // a weak device: hard shadows keep their jagged edges
  softness_ = !isWeak || quality.shadows == Quality::Shadows::All ? kSoftness : 0;
  MakeTexture(1024 << quality.shadowResolution);
  distance_ = quality.shadowDistance;
  Aim(eye.place + eye.forward * distance_ * 0.55f, sunDirection, distance_ * 0.75f);

  for (const DrawnSolid& solid : solids.All()) {
    const Vec3 away = solid.bounds.centre - centre_;
    const float aside = Length(away - sunDirection * glm::dot(away, sunDirection));
    if (solid.castsShadow && aside < radius_ * 1.5f + Length(solid.bounds.reach)) solids.Pick(solid);
  }
  DrawPicked(solids, kSlopeBias);
}

void ShadowMap::DrawStill(Solids& solids, Vec3 sunDirection, bool wanted) {
  std::swap(casters_, castersBefore_);
  casters_.clear();
  if (wanted && Quality::Shared().shadows != Quality::Shadows::Off) {
    for (const DrawnSolid& solid : solids.All()) {
      if (solid.still) casters_.push_back(solid.bounds);
    }
  }
  const bool isNew = castersBefore_.empty() || sun_ != sunDirection;
  if (!isNew && std::ranges::equal(casters_, castersBefore_, IsSame)) return;
  toShadow_ = kAllLit;
  if (casters_.empty()) return;
  MakeTexture(kLevelPixels);
  AimAtLevel(sunDirection);
  if (isNew) Clear();  // with the pixels at the edge, which are never drawn
  const Rect changed = isNew ? kWholeLevel : PixelsOfChanges();
  for (const DrawnSolid& solid : solids.All()) {
    if (solid.still && PixelsOf(solid.bounds).Overlaps(changed)) solids.Pick(solid);
  }
  glEnable(GL_SCISSOR_TEST);
  glScissor(static_cast<int>(changed.x), static_cast<int>(changed.y), static_cast<int>(changed.width),
            static_cast<int>(changed.height));
  DrawPicked(solids, kLevelSlopeBias);
  glDisable(GL_SCISSOR_TEST);
}

// Returns the pixels of the level's map that can show a solid.
Rect ShadowMap::PixelsOf(const Bounds& solid) const {
  Vec2 low(kInfinity), high(-kInfinity);
  for (const Vec3 corner : solid.Corners()) {
    const Vec2 at = (Vec2(toShadow_ * Vec4(corner, 1)) * 0.5f + 0.5f) * static_cast<float>(kLevelPixels);
    low = glm::min(low, glm::floor(at)), high = glm::max(high, glm::ceil(at));
  }
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

// Returns the pixels of all casters that have appeared, vanished or moved, unless an equal one is at the same
// place. Without any, the result has no size.
Rect ShadowMap::PixelsOfChanges() const {
  Vec2 low(kLevelPixels), high(0);
  const auto add = [&](const std::vector<Bounds>& some, const std::vector<Bounds>& others) {
    for (const Bounds& one : some) {
      if (std::ranges::any_of(others, [&](const Bounds& other) { return IsSame(one, other); })) continue;
      const Rect pixels = PixelsOf(one);
      low = glm::min(low, pixels.Min()), high = glm::max(high, pixels.Max());
    }
  };
  add(casters_, castersBefore_);
  add(castersBefore_, casters_);
  return Rect{low.x, low.y, high.x - low.x, high.y - low.y}.Intersection(kWholeLevel);
}

// Moves each place along the sun's rays to the ground, and looks at that from above. Most walls are parallel
// to an axis, so the edges of their shadows are parallel to the map's pixels and have no teeth. The shadows
// of upright edges run in the sun's direction. The shader looks up two places in that direction, which are
// half a tooth apart, so that these edges look straight, too.
void ShadowMap::AimAtLevel(Vec3 sunDirection) {
  sun_ = sunDirection;
  const Vec3 slope = sunDirection / std::max(sunDirection.y, kLowestSun);
  toShadow_ = glm::mat4(1);
  toShadow_[0] = {1 / kLevelRadius, 0, 0, 0};
  toShadow_[1] = {-slope.x / kLevelRadius, -slope.z / kLevelRadius, -1 / kFarthestCaster, 0};
  toShadow_[2] = {0, 1 / kLevelRadius, 0, 0};
  const Vec2 way{sunDirection.x, sunDirection.z}, steps = glm::abs(way);
  const float fewer = std::max(std::min(steps.x, steps.y), std::max(steps.x, steps.y) / kLongestTooth);
  apart_ = way / std::max(4 * fewer * kLevelPixels, 1.0f);
}

void ShadowMap::Clear() {
  glBindFramebuffer(GL_FRAMEBUFFER, target_.Id());
  glDepthMask(GL_TRUE);
  glClear(GL_DEPTH_BUFFER_BIT);
}

void ShadowMap::DrawPicked(Solids& solids, float slopeBias) {
  Clear();
  glViewport(0, 0, texture_.Width(), texture_.Height());
  glEnable(GL_DEPTH_TEST);
  glDisable(GL_BLEND);
  glEnable(GL_POLYGON_OFFSET_FILL);
  glPolygonOffset(slopeBias, 4);
  program_.Use();
  program_.Set("toScreen", toShadow_);
  solids.DrawPicked();
  glDisable(GL_POLYGON_OFFSET_FILL);
}

void ShadowMap::Set(const GpuProgram& program, int unit) const {
  texture_.Use(unit);
  program.Set("shadows", unit);
  program.Set("toShadow", toShadow_);
  program.Set("apart", Vec3(apart_, 0));
  program.Set("shadowReach", Vec4(distance_, texel_, softness_, distance_ > 0 ? 1 : 0));
}
