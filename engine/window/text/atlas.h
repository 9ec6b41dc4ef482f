// A large texture that contains glyphs and pictures, so that many of them can be drawn together.
#pragma once

#include "engine/window/gpu/gpu.h"

struct AtlasPlace {
  int layer = 0;
  int x = 0, y = 0, width = 0, height = 0;  // in pixels of the layer, from the upper left corner
  // Pixels at each side that keep their size when the picture is stretched, like a frame.
  int frameLeft = 0, frameRight = 0, frameTop = 0, frameBottom = 0;

  Vec4 Source() const;  // the left, lower, right and upper edges, as shares of the layer
};

class Atlas {
 public:
  static constexpr int kSide = 2048;
  static constexpr int kMostLayers = 8;

  Atlas();

  // Reserves a place for a picture, to be filled or drawn into next. Empty if the atlas is full. In that
  // case, everything is discarded at the start of the next frame, and has to be added again.
  std::optional<AtlasPlace> Reserve(int width, int height);
  // Rows from the top, four bytes per pixel: red, green, blue and opacity. Colours must be multiplied by the
  // opacity.
  void Fill(const AtlasPlace& place, const void* pixels);
  // Binds and clears this place for drawing. The first row is the picture's upper edge, so draw upside down.
  void DrawInto(const AtlasPlace& place);

  void BeginFrame();                        // also discards everything after the computer has slept
  int Version() const { return version_; }  // changes whenever everything was discarded
  void Use(int unit) const;                 // for a sampler2DArray

 private:
  struct Shelf {
    int layer = 0, y = 0, height = 0, used = 0;
  };
  std::optional<AtlasPlace> PlaceOn(Shelf& shelf, int width, int height);
  void BeginDrawing(GLuint texture, int layer);
  void AddLayer();

  GpuObject<gpu::RemoveTexture> texture_;
  GpuFramebuffer target_;
  std::vector<Shelf> shelves_;
  int layers_ = 0, filled_ = 0;  // filled_: used rows of the last layer
  int version_ = 1;
  double asleep_;  // see BeginFrame()
  bool full_ = false;
};
