// One large texture for glyphs and pictures, so that whole screens are drawn at once.
#pragma once

#include "engine/window/gpu.h"

struct AtlasPlace {
  int layer = 0;
  int x = 0, y = 0, width = 0, height = 0;  // in pixels of the layer, from the upper left
  // How much of each side keeps its size when the picture is stretched, in pixels: a frame.
  int frameLeft = 0, frameRight = 0, frameTop = 0, frameBottom = 0;

  Vec4 Source() const;  // left, lower, right and upper edge, as shares of the layer
};

class Atlas {
 public:
  static constexpr int kSide = 2048;
  static constexpr int kMostLayers = 8;

  Atlas();

  // Room for a picture that is filled or drawn into next. None when the atlas is full: then everything is
  // forgotten at the start of the next frame, and asked for again.
  std::optional<AtlasPlace> Reserve(int width, int height);
  // Rows from the top; red, green, blue and opacity, the colours multiplied with it.
  void Fill(const AtlasPlace& place, const void* pixels);
  // Binds and clears this place for drawing. Its first row is the picture's upper edge, so draw upside down.
  void DrawInto(const AtlasPlace& place);

  void BeginFrame();
  int Version() const { return version_; }  // another one whenever everything was forgotten
  void Use(int unit) const;                 // for a sampler2DArray

 private:
  struct Shelf {
    int layer = 0, y = 0, height = 0, used = 0;
  };
  std::optional<AtlasPlace> PlaceOn(Shelf& shelf, int width, int height);
  void AddLayer();

  GpuObject<gpu::RemoveTexture> texture_;
  GpuFramebuffer target_;
  std::vector<Shelf> shelves_;
  int layers_ = 0, filled_ = 0;  // filled_: rows in use of the last layer
  int version_ = 1;
  bool full_ = false;
};
