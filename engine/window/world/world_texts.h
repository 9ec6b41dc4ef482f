// Texts in the world. Each has its own picture, which is drawn again when the text changes.
#pragma once

#include "engine/picture/text_mesh.h"
#include "engine/window/gpu/gpu.h"
#include "engine/window/world/eye.h"

class WorldTexts {
 public:
  WorldTexts();
  void Draw(const Camera& camera, const Eye& eye);
  void BeginFrame();  // discards texts that weren't drawn in the last frame

 private:
  struct Known {
    std::string text;
    std::shared_ptr<Font> font;
    TextMesh::Alignment alignment = TextMesh::Alignment::Left;
    GpuTexture picture;
    Vec2 corner{0};  // the lower left corner, in pixels from the object's origin
    int usedIn = 0;  // the last frame in which it was drawn
  };
  const Known& PictureOf(const TextMesh& mesh);

  GpuProgram program_;
  GpuShape shape_;
  std::unordered_map<const TextMesh*, Known> known_;
  int frame_ = 0;
};
