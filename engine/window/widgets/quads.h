// Rectangles with a colour, a picture or a soft edge. As many as possible are drawn together.
#pragma once

#include "engine/window/text/atlas.h"

struct Bytes4 {
  std::uint8_t r = 255, g = 255, b = 255, a = 255;
  Bytes4() = default;
  Bytes4(const Color& color);
};

struct Quad {
  static constexpr float kPlain = -1, kOwnTexture = -2, kOwnInGrey = -3;

  Vec2 corner{0}, right{0}, up{0};  // in pixels: the lower left corner and two sides
  Vec4 source{0, 0, 1, 1};          // the left, lower, right and upper edges in the texture, as shares
  float layer = kPlain;             // index in the atlas, or one of the constants above
  Bytes4 top, bottom;               // colours
  Vec4 clip{0};                     // in pixels: left, lower, right and upper edge

  float radius = 0;    // of the corners, in pixels
  float softness = 1;  // width of the fading edge, in pixels; 0: the texture has its own edges
  float border = 0;    // width of the outline; 0: filled
  float turn = 1;      // the visible share, clockwise from the top

  bool hasOpaquePicture = false;
};

class Quads {
 public:
  Quads();

  void Begin(Vec2 screen) { screen_ = screen; }
  void Add(const Quad& quad, const GpuTexture* own = nullptr);  // the texture must exist until Draw()
  void Draw(const Atlas& atlas);  // draws everything that was added since the last call

 private:
  // The pictures that a program can read. With a graphics card, the one for Own can also read the atlas.
  enum class Source { None, Atlas, Own };
  struct Run {
    Source source = Source::None;
    const GpuTexture* own = nullptr;
    std::size_t first = 0;
  };
  bool Hides(const Quad& quad) const;
  bool Continues(const Quad& quad, Source needed, const GpuTexture* own) const;
  void DrawRun(const Run& run, std::size_t end);

  std::array<GpuProgram, 3> programs_;  // one for each Source
  GpuBuffer buffer_;
  GpuShape shape_;
  std::vector<Quad> quads_;
  std::vector<Run> runs_;
  Vec2 screen_{0};
  bool saves_ = Gpu::IsProcessor();
};
