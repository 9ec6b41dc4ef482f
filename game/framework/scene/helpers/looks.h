// Changing and random appearances of objects.
#pragma once

#include "engine/picture/renderers.h"

namespace SceneHelpers {  // the namespace avoids a clash with the Sequence of behaviour trees

// Shows the textures of a material one after another, like a flip book.
class Sequence : public Component {
 public:
  struct SequenceSettings {
    std::string Slot;  // the texture's name in the material
    std::vector<std::shared_ptr<Texture>> textures;
  };

  // Set by the scene.
  bool SequenceActive = true;
  std::vector<SequenceSettings> sequence;
  float WeitTime = 0.1f;  // seconds between two pictures

 protected:
  void WhenStarted() override;
  void AfterFrame() override;

 private:
  Ref<Renderer> renderer_;
  float left_ = 0;
  std::size_t next_ = 0;
};

}

// Gives each copy of an object a random tint.
class VertexColor : public Component {
 public:
  std::shared_ptr<Material> InGameMaterial;
  std::uint8_t ChannelMask = 0;  // the material's channel, 0 to 3; saved in the colours' alpha
  Color ColorObject{0.5f, 0.5f, 0.5f};

 protected:
  void WhenCreated() override;
};

class RandomMaterial : public Component {
 public:
  Ref<Renderer> targetRenderer;
  Renderer::Materials materials;

 protected:
  void WhenStarted() override;
};
