// Colour and tattoo values of one renderer of a character.
#pragma once

#include "engine/picture/renderers.h"

class PerRendererData : public Component {
 public:
  void SetMeshRender(Renderer* renderer) { renderer_ = renderer; }
  void SetDataColor(Color color) {
    if (renderer_) renderer_->values.SetColor("_Color", color);
  }
  Vec4 DataVector{0};

 private:
  Ref<Renderer> renderer_;
};
