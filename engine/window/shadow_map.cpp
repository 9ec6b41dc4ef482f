/*
 * Draws the depth of the solids around the view, as seen along the sun's direction, into a square
 * texture. Draw fits its size to the quality settings, aims it, picks the casters and renders
 * them; Set then hands the result to the program that draws the surfaces. A distance of 0 tells
 * that program that there are no shadows.
 */
#include "engine/window/shadow_map.h"

#include "engine/window/solid_shaders.h"

namespace {

constexpr float kFarthestCaster = 120;  // metres towards the sun; objects farther away cast no shadow
constexpr float kSoftness = 1.6f;       // texels

}

ShadowMap::ShadowMap()
    : program_(std::string(solid_shaders::kCorner) + solid_shaders::kVertex, solid_shaders::kShadow) {
  program_.Use();
  program_.Set("corners", 0);
  program_.Set("objects", 1);
  // Gives Set a texture to bind even if Draw has returned early each time.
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
  // Without a colour attachment, both buffers must be off, or some drivers call the framebuffer
  // incomplete.
  glDrawBuffer(GL_NONE);
  glReadBuffer(GL_NONE);
}

// Moves the map in steps of whole texels when the eye moves, so that the edges of shadows don't flicker.
void ShadowMap::Aim(const Eye& eye, Vec3 sunDirection, float distance) {
  distance_ = distance;
  radius_ = distance * 0.75f;
  texel_ = 2 * radius_ / static_cast<float>(texture_.Width());
  const glm::mat3 turn(glm::mat3_cast(LookRotation(-sunDirection)));
  // In the map's own axes, because only there does rounding move it by whole texels. With a
  // distance of 40, the middle is 22 metres ahead and the radius 30.
  Vec3 middle = glm::transpose(turn) * (eye.place + eye.forward * distance * 0.55f);
  middle = glm::round(middle / texel_) * texel_;
  centre_ = turn * middle;
  const float depth = radius_ + kFarthestCaster;
  const glm::mat4 lens = glm::scale(glm::mat4(1), Vec3(1 / radius_, 1 / radius_, 1 / depth));
  toShadow_ = lens * glm::mat4(glm::transpose(turn)) * glm::translate(glm::mat4(1), -centre_);
}

// Needs solids.Use() first, and leaves its own framebuffer and viewport set.
void ShadowMap::Draw(Solids& solids, const Eye& eye, Vec3 sunDirection, bool wanted) {
  const Quality& quality = Quality::Shared();
  distance_ = 0;
  if (!wanted || quality.shadows == Quality::Shadows::Off || !(quality.shadowDistance > 0)) return;
  const bool isWeak = quality.shadowResolution == 0;  // a weak device: hard shadows keep their jagged edges
  softness_ = !isWeak || quality.shadows == Quality::Shadows::All ? kSoftness : 0;
  // Before Aim, which divides by the texture's width; a resolution of 1 gives 2048 texels.
  MakeTexture(1024 << quality.shadowResolution);
  Aim(eye, sunDirection, quality.shadowDistance);

  for (const DrawnSolid& solid : solids.All()) {
    const Vec3 away = solid.bounds.centre - centre_;
    // The distance from the line through the centre along the sun's direction. The factor 1.5
    // covers the corners of the square map, which are 1.42 radii away.
    const float aside = Length(away - sunDirection * glm::dot(away, sunDirection));
    if (solid.castsShadow && aside < radius_ * 1.5f + Length(solid.bounds.reach)) solids.Pick(solid);
  }
  glBindFramebuffer(GL_FRAMEBUFFER, target_.Id());
  glViewport(0, 0, texture_.Width(), texture_.Height());
  glEnable(GL_DEPTH_TEST);
  // Clearing obeys this mask, too, so it must come before glClear.
  glDepthMask(GL_TRUE);
  glDisable(GL_BLEND);
  glClear(GL_DEPTH_BUFFER_BIT);
  glEnable(GL_POLYGON_OFFSET_FILL);
  // Pushes the stored depth back a little, so that lit surfaces don't shade themselves.
  glPolygonOffset(1.5f, 4);
  program_.Use();
  program_.Set("toScreen", toShadow_);
  solids.DrawPicked();
  glDisable(GL_POLYGON_OFFSET_FILL);
}

void ShadowMap::Set(const GpuProgram& program, int unit) const {
  texture_.Use(unit);
  program.Set("shadows", unit);
  program.Set("toShadow", toShadow_);
  program.Set("shadowReach", Vec4(distance_, texel_, softness_, distance_ > 0 ? 1 : 0));
}
