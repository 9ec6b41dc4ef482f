// A thin layer over OpenGL 3.3: programs, buffers, textures, and a count of what is drawn.
//
// Colours are multiplied by their opacity wherever pictures are blended, so that edges stay clean.
#pragma once

#include <epoxy/gl.h>

#include "engine/base/math.h"

struct Color32;

// An OpenGL object that is deleted with its owner. All owners must be destroyed before the window.
template <void (*remove)(GLuint)>
class GpuObject {
 public:
  GpuObject() = default;
  explicit GpuObject(GLuint id) : id_(id) {}
  GpuObject(GpuObject&& other) noexcept : id_(std::exchange(other.id_, 0)) {}
  GpuObject& operator=(GpuObject&& other) noexcept {
    std::swap(id_, other.id_);
    return *this;
  }
  ~GpuObject() {
    if (id_) remove(id_);
  }
  GLuint Id() const { return id_; }
  explicit operator bool() const { return id_ != 0; }

 private:
  GLuint id_ = 0;
};

namespace gpu {
inline void RemoveProgram(GLuint id) {
  glDeleteProgram(id);
}
inline void RemoveBuffer(GLuint id) {
  glDeleteBuffers(1, &id);
}
inline void RemoveVertexArray(GLuint id) {
  glDeleteVertexArrays(1, &id);
}
inline void RemoveTexture(GLuint id) {
  glDeleteTextures(1, &id);
}
inline void RemoveFramebuffer(GLuint id) {
  glDeleteFramebuffers(1, &id);
}
}

// A line before a shader's source, so that several programs can share that source.
std::string ShaderConstant(const std::string& name, bool value);

using GpuFramebuffer = GpuObject<gpu::RemoveFramebuffer>;

class GpuProgram {
 public:
  GpuProgram() = default;
  // The sources don't contain the first line with the version. Throws the driver's message if there is an
  // error.
  GpuProgram(const std::string& vertexSource, const std::string& fragmentSource);

  explicit operator bool() const { return static_cast<bool>(program_); }
  void Use() const { glUseProgram(program_.Id()); }
  // Each sets a value of the program, which must be in use. Unknown names are ignored.
  void Set(const char* name, int value) const { glUniform1i(LocationOf(name), value); }
  void Set(const char* name, float value) const { glUniform1f(LocationOf(name), value); }
  void Set(const char* name, Vec2 value) const { glUniform2f(LocationOf(name), value.x, value.y); }
  void Set(const char* name, Vec3 value) const { glUniform3f(LocationOf(name), value.x, value.y, value.z); }
  void Set(const char* name, const Vec4& value) const { glUniform4fv(LocationOf(name), 1, &value.x); }
  void Set(const char* name, const Color& value) const { glUniform4fv(LocationOf(name), 1, &value.r); }
  void Set(const char* name, const glm::mat4& value) const {
    glUniformMatrix4fv(LocationOf(name), 1, GL_FALSE, &value[0][0]);
  }
  void Set(const char* name, std::span<const glm::mat4> values) const {
    glUniformMatrix4fv(LocationOf(name), static_cast<GLsizei>(values.size()), GL_FALSE, &values[0][0][0]);
  }

 private:
  GLint LocationOf(const char* name) const { return glGetUniformLocation(program_.Id(), name); }
  GpuObject<gpu::RemoveProgram> program_;
};

// Memory on the graphics card for vertices, instances and tables.
class GpuBuffer {
 public:
  GpuBuffer();
  GLuint Id() const { return buffer_.Id(); }

  template <class T>
  void Fill(std::span<const T> values) {
    FillBytes(values.data(), values.size_bytes());
  }
  template <class T>
  void Fill(const std::vector<T>& values) {
    FillBytes(values.data(), values.size() * sizeof(T));
  }

  template <class T>
  void MakeRoom(std::size_t count) {  // for values that Change() will copy
    glBindBuffer(GL_COPY_WRITE_BUFFER, Id());
    glBufferData(GL_COPY_WRITE_BUFFER, static_cast<GLsizeiptr>(count * sizeof(T)), nullptr, GL_STATIC_DRAW);
  }
  template <class T>
  void Change(std::size_t first, std::span<T> values) {  // replaces some of the values
    glBindBuffer(GL_COPY_WRITE_BUFFER, Id());
    glBufferSubData(GL_COPY_WRITE_BUFFER, static_cast<GLintptr>(first * sizeof(T)),
                    static_cast<GLsizeiptr>(values.size_bytes()), values.data());
  }

 private:
  void FillBytes(const void* bytes, std::size_t count);
  GpuObject<gpu::RemoveBuffer> buffer_;
  std::size_t size_ = 0;
};

// One value of a vertex. The shader declares it with the same location. Bytes are converted to 0..1.
struct VertexField {
  GLuint location = 0;
  int parts = 1;  // 1 to 4
  GLenum type = GL_FLOAT;
  std::size_t offset = 0;
};

// A shape that can be drawn, and the buffers from which its values are read.
class GpuShape {
 public:
  GpuShape();

  // Reads the fields of records of this size. There is one record for each vertex, or one for each instance.
  void Read(const GpuBuffer& buffer, std::size_t recordSize, std::initializer_list<VertexField> fields,
            bool perInstance = false, std::size_t firstRecord = 0);
  void Draw(GLenum kind, int vertices, int instances = 1) const;  // counts as one draw call
  // Draws triangles whose corners are vertices with these numbers.
  void DrawTriangles(const GpuBuffer& numbers, int corners, int instances) const;

 private:
  GpuObject<gpu::RemoveVertexArray> array_;
};

class GpuTexture {
 public:
  GpuTexture() = default;
  GpuTexture(int width, int height, GLenum format, const void* pixels = nullptr, bool smooth = true);

  void Use(int unit) const;  // for samplers that are set to this unit
  void CopyScreen();         // copies what has been drawn so far, from the lower left corner
  GLuint Id() const { return texture_.Id(); }
  int Width() const { return width_; }
  int Height() const { return height_; }
  explicit operator bool() const { return static_cast<bool>(texture_); }

 private:
  GpuObject<gpu::RemoveTexture> texture_;
  int width_ = 0, height_ = 0;
};

// A texture with width, height and depth, interpolated between its values.
class GpuVolume {
 public:
  void Fill(glm::ivec3 size, const std::vector<Vec4>& values);     // 0 beyond the edges
  void Fill(glm::ivec3 size, const std::vector<Color32>& values);  // beyond the edges, these are repeated
  void Use(int unit) const;

 private:
  void FillBytes(glm::ivec3 size, GLint format, GLenum type, const void* values, GLint beyond);
  GpuObject<gpu::RemoveTexture> texture_;
};

namespace Gpu {

int DrawCalls();  // in the last frame
void BeginCount();
bool IsProcessor();  // there is no graphics card, so the processor draws
void PretendCard();  // from the next window on, draws as with a card; for tests, which run without one

}
