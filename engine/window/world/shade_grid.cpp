#include "engine/window/world/shade_grid.h"

#include "engine/physics/colliders.h"
#include "engine/picture/culling.h"
#include "engine/scene/scenes.h"

namespace {

constexpr float kCell = 0.5f;                // metres
constexpr glm::ivec3 kCounts{120, 24, 120};  // number of cells, around the level's origin
constexpr Vec3 kFrom{-30, -4, -30};          // the lowest corner
constexpr std::array kSteps{1, kCounts.x, kCounts.x * kCounts.y};
constexpr int kCorner = 1, kSky = 4;  // how many cells to each side affect a place
constexpr float kFull = 255;          // value of a cell inside a block
constexpr float kOpenGround = 0.17f;  // share of the surroundings that is solid for a place on flat ground
constexpr float kCornerShade = 1.5f, kDarkest = 0.1f;
constexpr float kIndoors = 0.58f;              // share of the sky's light that remains indoors
constexpr Color32 kOpenCountry{0, 0, 0, 255};  // outside: no lamps, and no roofs
constexpr float kBrightest = 4;                // light of lamps that can be stored

// The stored light has another layer of cells on each side. These are open country, and so are all places
// beyond them.
constexpr glm::ivec3 kStored = kCounts + 2;

std::size_t StoredAt(int x, int y, int z) {
  return static_cast<std::size_t>(x + 1 + kStored.x * (y + 1 + kStored.y * (z + 1)));
}

// A number for each cell.
class Cells {
 public:
  std::uint16_t& operator[](glm::ivec3 cell) {
    return values_[static_cast<std::size_t>(cell.x + cell.y * kSteps[1] + cell.z * kSteps[2])];
  }

  // Replaces each cell with the sum of its neighbours along an axis. At the edges, the last cell is repeated.
  void Spread(int axis, int reach) {
    const std::vector<std::uint16_t> before =
        std::exchange(values_, std::vector<std::uint16_t>(values_.size()));
    const int step = kSteps[static_cast<std::size_t>(axis)], count = kCounts[axis];
    for (std::size_t row = 0; row < values_.size(); row += static_cast<std::size_t>(step * count)) {
      for (int at = 0; at < count; ++at) {
        std::uint16_t* const sums = &values_[row + static_cast<std::size_t>(at * step)];
        for (int i = at - reach; i <= at + reach; ++i) {
          const auto* next = &before[row + static_cast<std::size_t>(std::clamp(i, 0, count - 1) * step)];
          for (int cell = 0; cell < step; ++cell) sums[cell] += next[cell];
        }
      }
    }
  }

 private:
  std::vector<std::uint16_t> values_ =
      std::vector<std::uint16_t>(static_cast<std::size_t>(kCounts.x * kCounts.y * kCounts.z));
};

void Fill(Cells& cells, const BoxCollider& box) {
  const SceneObject& block = box.Owner();
  const Vec3 middle = block.ToWorld(box.centre);
  glm::mat3 axes(1);
  Vec3 half(0), reach(0);
  for (int axis = 0; axis < 3; ++axis) {
    Vec3 end = box.centre;
    end[axis] += (*box.size)[axis] / 2;
    const Vec3 way = block.ToWorld(end) - middle;
    half[axis] = std::max(Length(way), 0.001f);
    axes[axis] = way / half[axis];
    reach += glm::abs(way);
  }
  const auto cellOf = [](Vec3 at) {
    return glm::clamp(glm::ivec3(glm::floor((at - kFrom) / kCell)), glm::ivec3(0), kCounts - 1);
  };
  const glm::ivec3 first = cellOf(middle - reach), last = cellOf(middle + reach);
  for (int z = first.z; z <= last.z; ++z) {
    for (int y = first.y; y <= last.y; ++y) {
      for (int x = first.x; x <= last.x; ++x) {
        const Vec3 away = kFrom + (Vec3(x, y, z) + 0.5f) * kCell - middle;
        const Vec3 inside = glm::clamp((half - glm::abs(away * axes)) / kCell + 0.5f, Vec3(0), Vec3(1));
        const auto filled = static_cast<std::uint16_t>(kFull * inside.x * inside.y * inside.z);
        std::uint16_t& cell = cells[{x, y, z}];
        cell = std::max(cell, filled);
      }
    }
  }
}

// Light that falls straight down reaches all cells above the highest block.
Cells SkyOver(Cells& blocks) {
  Cells sky;
  for (int z = 0; z < kCounts.z; ++z) {
    for (int x = 0; x < kCounts.x; ++x) {
      float light = kFull;
      for (int y = kCounts.y - 1; y >= 0 && light > 0; --y) {
        light *= 1 - static_cast<float>(blocks[{x, y, z}]) / kFull;
        sky[{x, y, z}] = static_cast<std::uint16_t>(light);
      }
    }
  }
  return sky;
}

std::vector<Color32> LightIn(Cells& blocks) {
  Cells sky = SkyOver(blocks);
  for (const int axis : {0, 2}) sky.Spread(axis, kSky);
  for (const int axis : {0, 1, 2}) blocks.Spread(axis, kCorner);
  constexpr float kAllSky = kFull * (2 * kSky + 1) * (2 * kSky + 1);
  constexpr float kAllBlocks = kFull * (2 * kCorner + 1) * (2 * kCorner + 1) * (2 * kCorner + 1);
  std::vector<Color32> light(static_cast<std::size_t>(kStored.x * kStored.y * kStored.z), kOpenCountry);
  for (int z = 0; z < kCounts.z; ++z) {
    for (int y = 0; y < kCounts.y; ++y) {
      for (int x = 0; x < kCounts.x; ++x) {
        const float around = static_cast<float>(blocks[{x, y, z}]) / kAllBlocks;
        const float corner = std::max(around - kOpenGround, 0.0f) / (1 - kOpenGround);
        const float above = kIndoors + (1 - kIndoors) * static_cast<float>(sky[{x, y, z}]) / kAllSky;
        const float open = above * std::max(1 - kCornerShade * corner, kDarkest);
        light[StoredAt(x, y, z)].a = static_cast<std::uint8_t>(255 * open);
      }
    }
  }
  return light;
}

}

void ShadeGrid::Follow() {
  const int scene = Scenes::Active().load;
  if (std::exchange(scene_, scene) == scene) return;
  bool isEmpty = true;
  Cells blocks;
  Sight::Each([&](const Renderer& renderer) {
    const auto* box = renderer.Owner().GetAbove<BoxCollider>();
    if (!box || box->trigger || box->Body()) return;  // a moving object would leave its shade behind
    Fill(blocks, *box);
    isEmpty = false;
  });
  cells_.clear();
  if (isEmpty) return;
  cells_ = LightIn(blocks);
  light_.Fill(kStored, cells_);
}

void ShadeGrid::AddLamps(const std::function<Vec3(Vec3 place)>& lightAt) {
  if (cells_.empty()) return;
  for (int z = 0; z < kCounts.z; ++z) {
    for (int y = 0; y < kCounts.y; ++y) {
      for (int x = 0; x < kCounts.x; ++x) {
        // The root leaves more steps for faint light.
        const Vec3 light = lightAt(kFrom + (Vec3(x, y, z) + 0.5f) * kCell);
        const Vec3 stored = glm::sqrt(glm::min(light / kBrightest, Vec3(1))) * 255.0f;
        Color32& cell = cells_[StoredAt(x, y, z)];
        cell.r = static_cast<std::uint8_t>(stored.r);
        cell.g = static_cast<std::uint8_t>(stored.g);
        cell.b = static_cast<std::uint8_t>(stored.b);
      }
    }
  }
  light_.Fill(kStored, cells_);
}

void ShadeGrid::Set(const GpuProgram& program, int unit) const {
  if (cells_.empty()) return;
  light_.Use(unit);
  program.Set("shadeFrom", kFrom - kCell);
  program.Set("shadeSize", Vec3(kStored) * kCell);
  program.Set("brightest", kBrightest);
}
