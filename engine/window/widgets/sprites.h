// The pictures of sprites. Each has a place in the atlas, or its own texture if it is large.
#pragma once

#include "engine/storage/picture.h"
#include "engine/window/text/atlas.h"

class Sprites {
 public:
  explicit Sprites(Atlas& atlas) : atlas_(atlas) {}

  struct Picture {
    std::optional<AtlasPlace> place;
    const GpuTexture* own = nullptr;
    bool isOpaque = false;  // known only for `own`
    bool comes = false;     // will be ready in one of the next frames
    explicit operator bool() const { return place || own; }
  };
  Picture Find(const Sprite& sprite);  // empty if there is no such picture
  void BeginFrame();                   // frees the pictures of textures that the game no longer uses
  bool LacksSome() const { return lacksSome_; }  // some will only be ready in a later frame

 private:
  struct Known {
    std::weak_ptr<Texture> texture;
    std::optional<AtlasPlace> place;
    GpuTexture own;
    bool isOpaque = false;
  };
  Known Load(const std::shared_ptr<Texture>& texture);

  Atlas& atlas_;
  int version_ = 0, frame_ = 0;
  int painted_ = 0;          // pictures that were drawn in this frame
  double paintingTime_ = 0;  // seconds that this has taken
  bool lacksSome_ = false;
  std::unordered_map<const Texture*, Known> known_;
  std::unordered_map<std::string, std::optional<AtlasPlace>> named_;
};
