// Rectangles with a colour, a picture or a soft edge, drawn together as far as their textures allow.
#pragma once

#include "engine/window/atlas.h"

struct Bytes4 {
  std::uint8_t r = 255, g = 255, b = 255, a = 255;
  Bytes4() = default;
  Bytes4(const Color& color);
};

struct Quad {
  static constexpr float kPlain = -1, kOwnTexture = -2, kOwnInGrey = -3;

  Vec2 corner{0}, right{0}, up{0};  // in pixels: the lower left corner and the two sides
  Vec4 source{0, 0, 1, 1};          // left, lower, right and upper edge in the texture, as shares
  float layer = kPlain;             // of the atlas, or one of the above
  Bytes4 top, bottom;               // colours
  Vec4 clip{0};                     // in pixels: left, lower, right and upper edge

  float radius = 0;    // of the corners, in pixels
  float softness = 1;  // how wide the edge fades, in pixels; 0: the texture brings its own edges
  float border = 0;    // only an edge of this width; 0: filled
  float turn = 1;      // the share that is shown, clockwise from the top
};

class Quads {
 public:
  Quads();

  void Begin(Vec2 screen) { screen_ = screen; }
  void Add(const Quad& quad, const GpuTexture* own = nullptr);  // the texture must last until Draw
  void Draw(const Atlas& atlas);                                // all that was added since the last time

 private:
  struct Run {
    const GpuTexture* own = nullptr;
    std::size_t first = 0;
  };
  void DrawRun(const Run& run, std::size_t end);

  std::array<GpuProgram, 2> programs_;  // without and with a texture of the quad's own
  GpuBuffer buffer_;
  GpuShape shape_;
  std::vector<Quad> quads_;
  std::vector<Run> runs_;
  Vec2 screen_{0};
};
