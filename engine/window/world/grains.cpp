#include "engine/window/world/grains.h"

#include "engine/window/world/solid_shaders.h"

namespace {

constexpr int kPixels = 1024, kKinds = 7;

// Values above 1 lighten the surface, so half of them are stored. The last metre turns into the one before
// the first, so that no edge is visible.
constexpr const char* kPicture = R"(
uniform int kind;
in vec2 at;
out vec4 seen;

float GrainAt(vec2 place) {
  if (kind == 5) place.x *= 13 / 13.2;  // 13.2 bricks would leave an edge
  return Grain(kind, vec3(place.x, 0, place.y), place);
}

void main() {
  vec2 place = at * kGrainSize, before = place - kGrainSize, late = smoothstep(kGrainSize - 1, kGrainSize, place);
  float low = mix(GrainAt(place), GrainAt(vec2(before.x, place.y)), late.x);
  float high = mix(GrainAt(vec2(place.x, before.y)), GrainAt(before), late.x);
  seen = vec4(mix(low, high, late.y) / 2);
}
)";

}

const char* const Grains::kSize = "const float kGrainSize = 6;";

void Grains::Draw() {
  GLuint id = 0;
  glGenTextures(1, &id);
  texture_ = GpuObject<gpu::RemoveTexture>(id);
  glBindTexture(GL_TEXTURE_2D_ARRAY, id);
  glTexImage3D(GL_TEXTURE_2D_ARRAY, 0, GL_R8, kPixels, kPixels, kKinds, 0, GL_RED, GL_UNSIGNED_BYTE, nullptr);
  glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_NEAREST);

  GLuint frame = 0;
  glGenFramebuffers(1, &frame);
  const GpuFramebuffer target(frame);
  glBindFramebuffer(GL_FRAMEBUFFER, frame);
  glViewport(0, 0, kPixels, kPixels);
  const GpuProgram program(solid_shaders::kWhole,
                           std::string(kSize) + solid_shaders::kSkins + solid_shaders::kGrain + kPicture);
  program.Use();
  const GpuShape whole;
  for (int kind = 0; kind < kKinds; ++kind) {
    glFramebufferTextureLayer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, id, 0, kind);
    program.Set("kind", kind);
    whole.Draw(GL_TRIANGLE_STRIP, 4);
  }
  glGenerateMipmap(GL_TEXTURE_2D_ARRAY);
  glBindFramebuffer(GL_FRAMEBUFFER, 0);
}

void Grains::Use(int unit) const {
  glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(unit));
  glBindTexture(GL_TEXTURE_2D_ARRAY, texture_.Id());
}
