// Texts that stand in the world, each drawn from a picture of its own that is made when it changes.
#pragma once

#include "engine/picture/text_mesh.h"
#include "engine/window/eye.h"
#include "engine/window/gpu.h"

class WorldTexts {
 public:
  WorldTexts();
  void Draw(const Camera& camera, const Eye& eye);
  void BeginFrame();  // forgets those that have gone

 private:
  struct Known {
    std::string text;
    std::shared_ptr<Font> font;
    TextMesh::Alignment alignment = TextMesh::Alignment::Left;
    GpuTexture picture;
    Vec2 corner{0};  // the lower left one, in pixels from the object's origin
    int usedIn = 0;  // the frame
  };
  const Known& PictureOf(const TextMesh& mesh);

  GpuProgram program_;
  GpuShape shape_;
  std::unordered_map<const TextMesh*, Known> known_;
  int frame_ = 0;
};
