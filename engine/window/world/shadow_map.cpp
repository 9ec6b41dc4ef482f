#include "engine/window/world/shadow_map.h"

#include "engine/scene/scenes.h"
#include "engine/window/world/solid_shaders.h"

namespace {

constexpr float kFarthestCaster = 120;  // metres towards the sun; objects farther away cast no shadow
constexpr float kSoftness = 1.6f;       // texels
constexpr float kLevelRadius = 45;      // metres around a level's origin
constexpr int kLevelPixels = 3072;      // in both directions
const glm::mat4 kAllLit{Vec4(0), Vec4(0), Vec4(0), Vec4(0, 0, -1, 1)};  // in front of everything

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
  for (const GLenum edge : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
    glTexParameteri(GL_TEXTURE_2D, edge, GL_CLAMP_TO_BORDER);
  constexpr std::array kLit{1.0f, 1.0f, 1.0f, 1.0f};
  glTexParameterfv(GL_TEXTURE_2D, GL_TEXTURE_BORDER_COLOR, kLit.data());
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
  distance_ = 0, toShadow_ = kAllLit, still_ = {-1, 0};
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
  DrawPicked(solids);
}

void ShadowMap::DrawStill(Solids& solids, Vec3 sunDirection, bool wanted) {
  const bool isOn = wanted && Quality::Shared().shadows != Quality::Shadows::Off;
  const std::pair now{Scenes::Active().load,
                      isOn ? std::ranges::count_if(solids.All(), &DrawnSolid::still) : 0};
  if (std::exchange(still_, now) == now) return;
  toShadow_ = kAllLit;
  if (now.second == 0) return;
  MakeTexture(kLevelPixels);
  Aim(Vec3(0), sunDirection, kLevelRadius);
  for (const DrawnSolid& solid : solids.All()) {
    if (solid.still) solids.Pick(solid);
  }
  DrawPicked(solids);
}

void ShadowMap::DrawPicked(Solids& solids) {
  glBindFramebuffer(GL_FRAMEBUFFER, target_.Id());
  glViewport(0, 0, texture_.Width(), texture_.Height());
  glEnable(GL_DEPTH_TEST);
  glDepthMask(GL_TRUE);
  glDisable(GL_BLEND);
  glClear(GL_DEPTH_BUFFER_BIT);
  glEnable(GL_POLYGON_OFFSET_FILL);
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
