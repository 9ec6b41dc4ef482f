/*
 * Renders repeating surface patterns, each into its own layer of an array texture. Draw fills the
 * layers at full size on the graphics card, then AddSmallerPictures reads them back and halves
 * them down to one pixel. Draw must run before Use, and it leaves the viewport at the texture's
 * size.
 */
#include "engine/window/world/grains.h"

#include "engine/window/world/solid_shaders.h"

namespace {

constexpr int kPixels = 512, kKinds = 7;
constexpr int kFadeFrom = kPixels * 5 / 6;  // the start of a picture's last metre

// Values above 1 lighten the surface, so half of them are stored. The last metre turns into the one before
// the first, so that no edge is visible.
constexpr const char* kPicture = R"(
uniform int kind;
uniform vec2 before;  // 1 for each axis on which this shows what comes before the start
in vec2 at;
out vec4 seen;

void main() {
  vec2 place = at * kGrainSize, late = mix(vec2(1), smoothstep(kGrainSize - 1, kGrainSize, place), before);
  place -= before * kGrainSize;
  if (kind == 5) place.x *= 13 / 13.2;  // 13.2 bricks would leave an edge
  seen = vec4(vec3(Grain(kind, vec3(place.x, 0, place.y), place) / 2), late.x * late.y);
}
)";

// Adds the pictures for distant surfaces to the texture in use. glGenerateMipmap takes 60 ms for this,
// because the driver compiles shaders for it.
void AddSmallerPictures() {
  std::vector<std::uint8_t> larger(kPixels * kPixels * kKinds);
  // The smallest levels have rows of 2 and 1 bytes, while OpenGL expects rows padded to 4 by
  // default.
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  glGetTexImage(GL_TEXTURE_2D_ARRAY, 0, GL_RED, GL_UNSIGNED_BYTE, larger.data());
  for (int level = 1, side = kPixels / 2; side > 0; ++level, side /= 2) {
    std::vector<std::uint8_t> smaller;
    smaller.reserve(larger.size() / 4);
    const std::size_t row = static_cast<std::size_t>(side) * 2;
    // Takes rows in pairs: the inner loop moves first past one row, and this step skips the other,
    // already read through first[row]. Each layer has an even number of rows, so no pair spans two
    // layers.
    for (auto first = larger.begin(); first != larger.end(); first += static_cast<std::ptrdiff_t>(row)) {
      // Adding 2 rounds to the nearest value: 10, 11, 12 and 12 give 47 / 4 = 11.
      for (const auto end = first + static_cast<std::ptrdiff_t>(row); first != end; first += 2)
        smaller.push_back(
            static_cast<std::uint8_t>((first[0] + first[1] + first[row] + first[row + 1] + 2) / 4));
    }
    glTexImage3D(GL_TEXTURE_2D_ARRAY, level, GL_R8, side, side, kKinds, 0, GL_RED, GL_UNSIGNED_BYTE,
                 smaller.data());
    larger = std::move(smaller);
  }
  glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
}

}

// kFadeFrom relies on the same 6, so both must change together.
const char* const Grains::kSize = "const float kGrainSize = 6;";

void Grains::Draw() {
  GLuint id = 0;
  glGenTextures(1, &id);
  texture_ = GpuObject<gpu::RemoveTexture>(id);
  glBindTexture(GL_TEXTURE_2D_ARRAY, id);
  glTexImage3D(GL_TEXTURE_2D_ARRAY, 0, GL_R8, kPixels, kPixels, kKinds, 0, GL_RED, GL_UNSIGNED_BYTE, nullptr);
  // This filter needs all smaller levels, so the texture is incomplete until AddSmallerPictures
  // has run.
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
  glEnable(GL_SCISSOR_TEST);
  glEnable(GL_BLEND);
  glBlendFunc(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA);
  for (int kind = 0; kind < kKinds; ++kind) {
    glFramebufferTextureLayer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, id, 0, kind);
    program.Set("kind", kind);
    // The first pass is opaque and must come first, because the others blend over it. For {1, 0},
    // the scissor leaves the columns from 426 on. There, place.x runs from -1 to 0 while alpha
    // rises from 0 to 1, so the right edge arrives at the value with which the left one starts.
    for (const glm::ivec2 before : {glm::ivec2(0, 0), {1, 0}, {0, 1}, {1, 1}}) {
      const glm::ivec2 from = before * kFadeFrom;
      glScissor(from.x, from.y, kPixels - from.x, kPixels - from.y);
      program.Set("before", Vec2(before));
      whole.Draw(GL_TRIANGLE_STRIP, 4);
    }
  }
  glDisable(GL_BLEND);
  glDisable(GL_SCISSOR_TEST);
  glBindFramebuffer(GL_FRAMEBUFFER, 0);
  AddSmallerPictures();
}

void Grains::Use(int unit) const {
  glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(unit));
  glBindTexture(GL_TEXTURE_2D_ARRAY, texture_.Id());
}
