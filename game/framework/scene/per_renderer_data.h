// Values for one renderer of a character, so that parts with the same material can look different.
#pragma once

#include "engine/picture/renderers.h"

class PerRendererData : public Component {
 public:
  Vec4 DataVector{0};  // tattoo values; not drawn

  void SetMeshRender(Renderer* renderer) { _renderer = renderer; }
  const Color& DataColor() const { return _curColor; }
  void SetDataColor(Color color) {
    _curColor = color;
    if (_renderer) _renderer->values.SetColor("_Color", color);
  }
  void SetDataBurn(float burn) {  // from 0 or less, for intact, to 1, for burnt away
    if (_renderer) _renderer->values.SetFloat("_Burn", burn);
  }

 private:
  Ref<Renderer> _renderer;
  Color _curColor;
};
