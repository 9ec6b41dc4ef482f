/*
 * Turns walls, stairs and ramps into boxes whose z axis runs from the shape's start to its end.
 * BlockOf copies the common fields and sets the horizontal turn; each BlocksOf works out centres
 * and sizes, and the one for ramps adds the slope.
 */
#include "engine/level/level_shapes.h"

namespace {

constexpr float kHighestStep = 0.28f;  // metres; characters can climb slightly higher ones
constexpr float kCapHeight = 0.16f;

float YawOf(Vec3 way) {
  return glm::degrees(std::atan2(way.x, way.z));
}

// Shapes extend along their own z axis.
template <class Shape>
LevelBlock BlockOf(const Shape& shape, Vec3 at, Vec3 size) {
  LevelBlock block;
  block.list = shape.list;
  block.number = shape.number;
  block.name = shape.name;
  block.surface = shape.surface;
  block.area = shape.area;
  block.at = at;
  block.size = size;
  block.turn.y = YawOf(shape.to - shape.from);
  return block;
}

}

std::vector<LevelBlock> BlocksOf(const LevelWall& wall) {
  std::vector<LevelBlock> blocks;
  const Vec3 way = wall.to - wall.from, along = Normalize(way);
  const auto add = [&](float start, float end, float low, float high) {
    if (end - start < 0.01f || high - low < 0.01f) return;
    const Vec3 middle = wall.from + along * ((start + end) / 2) + kUp * ((low + high) / 2);
    blocks.push_back(BlockOf(wall, middle, {wall.thick, high - low, end - start}));
    // Only pieces that reach the top of the wall get a coping, so the part below a window has
    // none.
    if (wall.cap.empty() || high < wall.height) return;
    // The coping is as thick as the wall. If it stuck out, its edge would look like a dashed line from far
    // away.
    const Vec3 top = middle + kUp * ((high - low + kCapHeight) / 2);
    blocks.push_back(BlockOf(wall, top, {wall.thick, kCapHeight, end - start}));
    blocks.back().surface = wall.cap;
  };
  // The wall extends by half its thickness at both ends, so that walls meeting at a corner fill
  // it. Gaps must be sorted by `at`. With 5 m length, 0.2 m thickness and a 1 m gap at 2, the full
  // pieces run from -0.1 to 1.5 and from 2.5 to 5.1.
  float done = -wall.thick / 2;
  for (const LevelGap& gap : wall.gaps) {
    const float start = gap.at - gap.width / 2, end = gap.at + gap.width / 2;
    add(done, start, 0, wall.height);
    add(start, end, 0, gap.sill);
    add(start, end, gap.sill + gap.height, wall.height);
    done = end;
  }
  add(done, Length(way) + wall.thick / 2, 0, wall.height);
  return blocks;
}

std::vector<LevelBlock> BlocksOf(const LevelStairs& stairs) {
  std::vector<LevelBlock> blocks;
  const Vec3 way = stairs.to - stairs.from, flat{way.x, 0, way.z};
  // A rise of 3 m gives 11 steps of about 0.27 m. The small subtraction keeps a rounding error
  // from adding a step when the rise is an exact multiple.
  const int steps = std::max(1, static_cast<int>(std::ceil(way.y / kHighestStep - 0.001f)));
  const float count = static_cast<float>(steps), depth = Length(flat) / count;
  for (int i = 0; i < steps; ++i) {
    const float height = way.y * static_cast<float>(i + 1) / count;
    // Each step is solid down to the height of `from`, so the last one is as high as the whole
    // stairs.
    const Vec3 middle = stairs.from + flat * ((static_cast<float>(i) + 0.5f) / count) + kUp * (height / 2);
    blocks.push_back(BlockOf(stairs, middle, {stairs.width, height, depth}));
  }
  return blocks;
}

std::vector<LevelBlock> BlocksOf(const LevelRamp& ramp) {
  const Vec3 way = ramp.to - ramp.from;
  LevelBlock block = BlockOf(ramp, {}, {ramp.width, ramp.thick, Length(way)});
  block.turn.x = -glm::degrees(std::atan2(way.y, Length({way.x, 0, way.z})));
  // Needs the complete turn. Moving the centre down along the block's own up axis puts its top
  // face, not its middle, on the line between the ends.
  block.at = (ramp.from + ramp.to) * 0.5f - Euler(block.turn) * kUp * (ramp.thick / 2);
  return {block};
}
