/*
 * Draws a picture into a framebuffer of its own, with several samples per pixel or none, and hands
 * it on as a texture or a copy. Begin comes first, then the drawing, then Finish or CopyTo. With
 * samples, drawn_ holds the raw picture and finished_ the averaged one in texture_; without them,
 * texture_ belongs to drawn_ and no averaging is needed.
 */
#include "engine/window/gpu/smooth_target.h"

namespace {

GLuint MadeTarget() {
  GLuint id = 0;
  glGenFramebuffers(1, &id);
  return id;
}

}

SmoothTarget::Buffers::Buffers() {
  glGenRenderbuffers(1, &color);
  glGenRenderbuffers(1, &depth);
}
SmoothTarget::Buffers::~Buffers() {
  glDeleteRenderbuffers(1, &color);
  glDeleteRenderbuffers(1, &depth);
}

void SmoothTarget::Make(int width, int height) {
  if (width == width_ && height == height_) return;
  width_ = width, height_ = height;
  if (!drawn_) drawn_ = GpuFramebuffer(MadeTarget()), finished_ = GpuFramebuffer(MadeTarget());
  GLint most = 0;
  glGetIntegerv(GL_MAX_SAMPLES, &most);
  samples_ = std::min(samples_, most);
  // Dropped because it has the old size; with samples, Finish makes the new one when it is first
  // needed.
  texture_ = GpuTexture();
  glBindFramebuffer(GL_FRAMEBUFFER, drawn_.Id());
  if (samples_ == 0) {
    MakeTexture(GL_FRAMEBUFFER);
  } else {
    glBindRenderbuffer(GL_RENDERBUFFER, buffers_.color);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples_, GL_RGBA8, width, height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, buffers_.color);
  }
  glBindRenderbuffer(GL_RENDERBUFFER, buffers_.depth);
  // Depth must have as many samples as colour, or the framebuffer is incomplete. 0 gives ordinary
  // storage, which matches the texture.
  glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples_, GL_DEPTH_COMPONENT24, width, height);
  glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, buffers_.depth);
}

void SmoothTarget::MakeTexture(GLenum target) {
  texture_ = GpuTexture(width_, height_, GL_RGBA8);
  glFramebufferTexture2D(target, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture_.Id(), 0);
}

void SmoothTarget::Begin(int width, int height) {
  // A side of 0 would make the framebuffer incomplete.
  Make(std::max(width, 1), std::max(height, 1));
  glBindFramebuffer(GL_FRAMEBUFFER, drawn_.Id());
  glViewport(0, 0, width_, height_);
  // Clearing obeys these masks, so a mask left closed by earlier drawing would keep old contents.
  glDepthMask(GL_TRUE);
  glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
  glClearColor(0, 0, 0, 0);
  glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
}

const GpuTexture& SmoothTarget::Finish() {
  if (samples_ == 0) return texture_;  // it was drawn there
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, finished_.Id());
  // MakeTexture attaches to the bound framebuffer, so finished_ has to be bound before.
  if (!texture_) MakeTexture(GL_DRAW_FRAMEBUFFER);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, drawn_.Id());
  glBlitFramebuffer(0, 0, width_, height_, 0, 0, width_, height_, GL_COLOR_BUFFER_BIT, GL_NEAREST);
  return texture_;
}

// A picture with several samples per pixel can only be copied directly if its size stays the same.
void SmoothTarget::CopyTo(GLuint framebuffer, int x, int y, int width, int height) {
  // With 4 samples, 800 x 600 goes straight to 800 x 600, but to 1600 x 1200 by way of finished_.
  // Without samples, both go straight from drawn_.
  const bool sameSize = width == width_ && height == height_, atOnce = sameSize || samples_ == 0;
  if (!atOnce) Finish();
  glBindFramebuffer(GL_READ_FRAMEBUFFER, atOnce ? drawn_.Id() : finished_.Id());
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, framebuffer);
  glBlitFramebuffer(0, 0, width_, height_, x, y, x + width, y + height, GL_COLOR_BUFFER_BIT,
                    sameSize ? GL_NEAREST : GL_LINEAR);
  glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
}
