#include "engine/window/text/atlas.h"

#include "engine/base/clock.h"

namespace {

constexpr int kGap = 1;         // transparent pixels around each picture, for smooth edges
constexpr int kShelfStep = 16;  // shelf heights are multiples of this, so that similar pictures share a shelf
constexpr double kShortestSleep = 1;  // seconds

GLuint MadeTexture() {
  GLuint id = 0;
  glGenTextures(1, &id);
  return id;
}
GLuint MadeFramebuffer() {
  GLuint id = 0;
  glGenFramebuffers(1, &id);
  return id;
}

// Increases while the computer sleeps, because only the date goes on then.
double SecondsAsleep() {
  return Clock::Shared().Utc().UnixSeconds() - Clock::Shared().RealSeconds();
}

void ClearBoundTarget(int x, int y, int width, int height) {
  glEnable(GL_SCISSOR_TEST);
  glScissor(x, y, width, height);
  glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
  glClearColor(0, 0, 0, 0);
  glClear(GL_COLOR_BUFFER_BIT);
  glDisable(GL_SCISSOR_TEST);
}

}

Vec4 AtlasPlace::Source() const {
  return Vec4(x, y + height, x + width, y) / static_cast<float>(Atlas::kSide);
}

Atlas::Atlas() : target_(MadeFramebuffer()), asleep_(SecondsAsleep()) {
  AddLayer();
}

std::optional<AtlasPlace> Atlas::Reserve(int width, int height) {
  if (width <= 0 || height <= 0 || width > kSide - kGap || height > kSide - kGap) return {};
  const int shelfHeight = (height + kGap + kShelfStep - 1) / kShelfStep * kShelfStep;
  for (Shelf& shelf : shelves_) {
    if (shelf.height != shelfHeight) continue;
    if (const auto place = PlaceOn(shelf, width, height)) return place;
  }
  if (filled_ + shelfHeight > kSide) {
    if (layers_ == kMostLayers) {
      full_ = true;
      return {};
    }
    AddLayer();
  }
  shelves_.push_back({layers_ - 1, filled_, shelfHeight, 0});
  filled_ += shelfHeight;
  return PlaceOn(shelves_.back(), width, height);
}

std::optional<AtlasPlace> Atlas::PlaceOn(Shelf& shelf, int width, int height) {
  if (shelf.used + width + kGap > kSide) return {};
  const AtlasPlace place{shelf.layer, shelf.used, shelf.y, width, height};
  shelf.used += width + kGap;
  return place;
}

void Atlas::Fill(const AtlasPlace& place, const void* pixels) {
  Use(0);
  glTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, place.x, place.y, place.layer, place.width, place.height, 1,
                  GL_RGBA, GL_UNSIGNED_BYTE, pixels);
}

// Without a graphics card, the driver may remember for a whole match that something was drawn here while it
// was still busy with a frame. Then it would finish the world in each frame before it starts with the
// widgets.
void Atlas::BeginDrawing(GLuint texture, int layer) {
  if (Gpu::IsProcessor()) glFinish();
  glBindFramebuffer(GL_FRAMEBUFFER, target_.Id());
  glFramebufferTextureLayer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, texture, 0, layer);
}

void Atlas::DrawInto(const AtlasPlace& place) {
  BeginDrawing(texture_.Id(), place.layer);
  glViewport(place.x, place.y, place.width, place.height);
  ClearBoundTarget(place.x, place.y, place.width, place.height);
}

// While the computer sleeps, many graphics cards lose their memory. Their drivers restore most of it, but not
// textures that have been drawn into, like this one.
void Atlas::BeginFrame() {
  const double asleep = SecondsAsleep();
  const bool hasSlept = std::abs(asleep - std::exchange(asleep_, asleep)) >= kShortestSleep;
  if (!std::exchange(full_, false) && !hasSlept) return;
  shelves_.clear();
  layers_ = 0;
  AddLayer();
  ++version_;
}

void Atlas::Use(int unit) const {
  glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(unit));
  glBindTexture(GL_TEXTURE_2D_ARRAY, texture_.Id());
}

// A texture can't grow, so this copies all layers to a larger one.
void Atlas::AddLayer() {
  GpuObject<gpu::RemoveTexture> larger(MadeTexture());
  glActiveTexture(GL_TEXTURE0);
  glBindTexture(GL_TEXTURE_2D_ARRAY, larger.Id());
  glTexImage3D(GL_TEXTURE_2D_ARRAY, 0, GL_RGBA8, kSide, kSide, layers_ + 1, 0, GL_RGBA, GL_UNSIGNED_BYTE,
               nullptr);
  for (const GLenum side : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) {
    glTexParameteri(GL_TEXTURE_2D_ARRAY, side, GL_CLAMP_TO_EDGE);
  }
  for (const GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER}) {
    glTexParameteri(GL_TEXTURE_2D_ARRAY, filter, GL_LINEAR);
  }
  for (int layer = 0; layer < layers_; ++layer) {
    BeginDrawing(texture_.Id(), layer);
    glCopyTexSubImage3D(GL_TEXTURE_2D_ARRAY, 0, 0, 0, layer, 0, 0, kSide, kSide);
  }
  BeginDrawing(larger.Id(), layers_);
  ClearBoundTarget(0, 0, kSide, kSide);
  glBindFramebuffer(GL_FRAMEBUFFER, 0);
  texture_ = std::move(larger);
  ++layers_;
  filled_ = 0;
}
