// Values of one renderer of a character: parts that share a material can differ.
#pragma once

#include "engine/picture/renderers.h"

class PerRendererData : public Component {
 public:
  Vec4 DataVector{0};  // kept for whoever asks

  void SetMeshRender(Renderer* renderer) { _renderer = renderer; }
  const Color& DataColor() const { return _curColor; }
  void SetDataColor(Color color) {
    _curColor = color;
    if (_renderer) _renderer->values.SetColor("_Color", color);
  }
  void SetDataBurn(float burn) {  // from below 0, untouched, to 1, gone
    if (_renderer) _renderer->values.SetFloat("_Burn", burn);
  }

 private:
  Ref<Renderer> _renderer;
  Color _curColor;
};
