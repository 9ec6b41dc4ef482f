/*
 * Wraps OpenGL objects so that they are filled, bound and drawn through a few calls. A GpuShape
 * remembers which buffers its vertex fields come from, so a buffer can be refilled later without
 * reading the fields again. Both draw methods add to one counter, which BeginCount moves aside at
 * the start of a frame. Everything here needs a current OpenGL context, except ShaderConstant, the
 * counting and PretendCard.
 */
#include "engine/window/gpu/gpu.h"

#include "engine/picture/mesh.h"

namespace {

constexpr const char* kVersion = "#version 330 core\n";
int counted = 0, lastCount = 0;
bool pretendsCard = false;

GLuint Made(void (*make)(GLsizei, GLuint*)) {
  GLuint id = 0;
  make(1, &id);
  return id;
}

GLuint Compile(GLenum kind, const std::string& source) {
  const GLuint shader = glCreateShader(kind);
  // The version must stand before all other code of a shader, so it goes in as a string of its
  // own, ahead of any constants the caller has put before the source.
  const char* parts[] = {kVersion, source.c_str()};
  glShaderSource(shader, 2, parts, nullptr);
  glCompileShader(shader);
  GLint sound = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &sound);
  if (sound) return shader;
  std::array<char, 2000> fault{};
  glGetShaderInfoLog(shader, fault.size(), nullptr, fault.data());
  throw std::runtime_error("The graphics driver refuses a shader: " + std::string(fault.data()));
}

}

// ShaderConstant("flat", true) gives "const bool flat = true;". It ends without a line break, so a
// source that begins with a # directive needs one in between.
std::string ShaderConstant(const std::string& name, bool value) {
  return "const bool " + name + (value ? " = true;" : " = false;");
}

GpuProgram::GpuProgram(const std::string& vertexSource, const std::string& fragmentSource)
    : program_(glCreateProgram()) {
  const GLuint shaders[] = {Compile(GL_VERTEX_SHADER, vertexSource),
                            Compile(GL_FRAGMENT_SHADER, fragmentSource)};
  for (const GLuint shader : shaders) glAttachShader(program_.Id(), shader);
  glLinkProgram(program_.Id());
  // Attached shaders are just marked here and go away with the program. If linking fails, program_
  // is already complete and is deleted as the exception leaves.
  for (const GLuint shader : shaders) glDeleteShader(shader);
  GLint sound = 0;
  glGetProgramiv(program_.Id(), GL_LINK_STATUS, &sound);
  if (sound) return;
  std::array<char, 2000> fault{};
  glGetProgramInfoLog(program_.Id(), fault.size(), nullptr, fault.data());
  throw std::runtime_error("The graphics driver refuses a program: " + std::string(fault.data()));
}

GpuBuffer::GpuBuffer() : buffer_(Made(glGenBuffers)) {}

void GpuBuffer::FillBytes(const void* bytes, std::size_t count) {
  // Bind it to a target that no shape stores.
  glBindBuffer(GL_COPY_WRITE_BUFFER, Id());
  // Grows at least twofold, so that a slowly growing list rarely needs a larger size: from 100
  // bytes, 120 lead to 200, but 500 lead to 500. It doesn't shrink.
  if (count > size_) size_ = std::max(count, size_ * 2);
  // Asking for new memory at each fill lets the driver keep the old contents for draws that still
  // read them, instead of waiting.
  glBufferData(GL_COPY_WRITE_BUFFER, static_cast<GLsizeiptr>(size_), nullptr, GL_STREAM_DRAW);
  glBufferSubData(GL_COPY_WRITE_BUFFER, 0, static_cast<GLsizeiptr>(count), bytes);
}

GpuShape::GpuShape() : array_(Made(glGenVertexArrays)) {}

void GpuShape::Read(const GpuBuffer& buffer, std::size_t recordSize,
                    std::initializer_list<VertexField> fields, bool perInstance, std::size_t firstRecord) {
  glBindVertexArray(array_.Id());
  glBindBuffer(GL_ARRAY_BUFFER, buffer.Id());
  for (const VertexField& field : fields) {
    // OpenGL 3.3 can't start at a later instance when drawing, so the start is fixed here: with
    // records of 32 bytes, offset 12 and first record 10, reading begins at byte 332.
    const auto start = reinterpret_cast<const void*>(field.offset + firstRecord * recordSize);
    glEnableVertexAttribArray(field.location);
    // Stores the buffer bound above in the shape. Types other than float are scaled, so an
    // unsigned byte of 255 arrives as 1.
    glVertexAttribPointer(field.location, field.parts, field.type, field.type != GL_FLOAT,
                          static_cast<GLsizei>(recordSize), start);
    glVertexAttribDivisor(field.location, perInstance ? 1 : 0);
  }
}

void GpuShape::Draw(GLenum kind, int vertices, int instances) const {
  glBindVertexArray(array_.Id());
  glDrawArraysInstanced(kind, 0, vertices, instances);
  ++counted;
}

void GpuShape::DrawTriangles(const GpuBuffer& numbers, int corners, int instances) const {
  glBindVertexArray(array_.Id());
  // The shape stores this binding, so it must be bound first. Numbers have 16 bits and reach
  // vertices up to 65535.
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, numbers.Id());
  glDrawElementsInstanced(GL_TRIANGLES, corners, GL_UNSIGNED_SHORT, nullptr, instances);
  ++counted;
}

GpuTexture::GpuTexture(int width, int height, GLenum format, const void* pixels, bool smooth)
    : texture_(Made(glGenTextures)), width_(width), height_(height) {
  const bool depth = format == GL_DEPTH_COMPONENT24;
  const GLint filter = smooth ? GL_LINEAR : GL_NEAREST;
  glBindTexture(GL_TEXTURE_2D, Id());
  // Without pixels, this reserves memory with undefined contents.
  glTexImage2D(GL_TEXTURE_2D, 0, static_cast<GLint>(format), width, height, 0,
               depth ? GL_DEPTH_COMPONENT : GL_RGBA, depth ? GL_FLOAT : GL_UNSIGNED_BYTE, pixels);
  // There are no smaller versions of the picture, and the default filter would need them: the
  // texture would then read as black.
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, filter);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
}

void GpuTexture::Use(int unit) const {
  glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(unit));
  glBindTexture(GL_TEXTURE_2D, Id());
}

void GpuTexture::CopyScreen() {
  // Reads from the window itself, and leaves it bound for reading. The texture must already have
  // its size, because the copy allocates nothing.
  glBindFramebuffer(GL_READ_FRAMEBUFFER, 0);
  glActiveTexture(GL_TEXTURE0);
  glBindTexture(GL_TEXTURE_2D, Id());
  glCopyTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, 0, 0, width_, height_);
}

void GpuVolume::Fill(glm::ivec3 size, const std::vector<Vec4>& values) {
  FillBytes(size, GL_RGBA16F, GL_FLOAT, values.data(), GL_CLAMP_TO_BORDER);
}
// A processor reads bytes with less work if there is no border.
void GpuVolume::Fill(glm::ivec3 size, const std::vector<Color32>& values) {
  FillBytes(size, GL_RGBA8, GL_UNSIGNED_BYTE, values.data(), GL_CLAMP_TO_EDGE);
}

// Makes the texture at the first fill and reuses it afterwards, even for another size. The values
// must number x * y * z: a size of 4, 4, 2 needs 32. The border keeps OpenGL's default colour,
// which is 0 in all parts.
void GpuVolume::FillBytes(glm::ivec3 size, GLint format, GLenum type, const void* values, GLint beyond) {
  if (!texture_) texture_ = GpuObject<gpu::RemoveTexture>(Made(glGenTextures));
  glBindTexture(GL_TEXTURE_3D, texture_.Id());
  glTexImage3D(GL_TEXTURE_3D, 0, format, size.x, size.y, size.z, 0, GL_RGBA, type, values);
  for (const GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
    glTexParameteri(GL_TEXTURE_3D, filter, GL_LINEAR);
  for (const GLenum side : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T, GL_TEXTURE_WRAP_R})
    glTexParameteri(GL_TEXTURE_3D, side, beyond);
}

void GpuVolume::Use(int unit) const {
  glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(unit));
  glBindTexture(GL_TEXTURE_3D, texture_.Id());
}

int Gpu::DrawCalls() {
  return lastCount;
}
void Gpu::BeginCount() {
  // Call this once per frame. Until the next call, DrawCalls() gives the finished frame's count,
  // not the one still growing.
  lastCount = std::exchange(counted, 0);
}

void Gpu::PretendCard() {
  pretendsCard = true;
}

bool Gpu::IsProcessor() {
  if (pretendsCard) return false;
  // Read once and kept, so the first call that gets here needs a current context. The name may
  // hold more than the driver's, hence the search within it.
  static const std::string name = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
  constexpr std::array kDrivers{"llvmpipe", "softpipe", "SwiftShader"};
  return std::ranges::any_of(kDrivers, [](const char* driver) { return name.find(driver) != name.npos; });
}
