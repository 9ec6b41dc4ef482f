#include "engine/window/world/light_grid.h"

#include "engine/physics/casts.h"
#include "engine/picture/air.h"
#include "engine/scene/scenes.h"
#include "engine/window/world/weather.h"

namespace {

constexpr float kCell = 1;                      // metres
constexpr glm::ivec3 kMostCells{128, 24, 128};  // places outside these stay dark
constexpr int kLayers = 2;                      // of light in each cell, because floors are thin
constexpr float kStrength = 2;                  // brightness of a lamp with intensity 1, close to it
constexpr float kFaint = 0.1f;                  // the last tenth of a lamp's range is too dark to be noticed
constexpr float kRoof = 1.5f;                   // metres above a cell; lower roofs don't keep out the rain

}

void LightGrid::Follow(const std::vector<const Light*>& lamps) {
  shade_.Follow();
  const int scene = Scenes::Active().load;
  if (scene == scene_ && (counts_.x > 0 || lamps.empty())) return;
  scene_ = scene;
  counts_ = glm::ivec3(0);
  if (lamps.empty()) return;
  Measure(lamps);
  for (const Light* lamp : lamps) Add(*lamp);
  if (Gpu::IsProcessor()) shade_.AddLamps([this](Vec3 place) { return LightAt(place); });
  light_.Fill(counts_ * glm::ivec3(1, kLayers, 1), cells_);  // outside: dark, and not under a roof
  cells_ = {};
}

void LightGrid::Measure(const std::vector<const Light*>& lamps) {
  Vec3 highest(-kInfinity);
  from_ = Vec3(kInfinity);
  for (const Light* lamp : lamps) {
    // Flames burn in bowls. The box around a bowl is ignored, because the ray starts in it.
    const auto ground = Physics::Ray(lamp->Owner().Position(), -kUp, lamp->range, {.surfaces = false});
    // Nobody sees what is below the ground.
    const float down = ground ? ground->distance + kCell : lamp->range;
    from_ = glm::min(from_, lamp->Owner().Position() - Vec3(lamp->range, down, lamp->range));
    highest = glm::max(highest, lamp->Owner().Position() + lamp->range);
  }
  from_ = glm::floor(from_);
  counts_ = glm::clamp(glm::ivec3((highest - from_) / kCell) + 1, glm::ivec3(1), kMostCells);
  cells_.clear();
  const Roofs& roofs = Air::Current().roofs;
  for (int z = 0; z < counts_.z; ++z) {
    for (int layer = 0; layer < counts_.y * kLayers; ++layer) {
      for (int x = 0; x < counts_.x; ++x)
        cells_.emplace_back(0, 0, 0, roofs.IsAbove(MiddleOf({x, layer / kLayers, z}) + kUp * kRoof));
    }
  }
}

Vec3 LightGrid::MiddleOf(glm::ivec3 cell) const {
  return from_ + (Vec3(cell) + 0.5f) * kCell;
}

void LightGrid::Add(const Light& lamp) {
  const Vec3 place = lamp.Owner().Position(), light = LightOf(lamp.color) * lamp.intensity * kStrength;
  const auto cellOf = [&](Vec3 at) {
    return glm::clamp(glm::ivec3(glm::floor((at - from_) / kCell)), glm::ivec3(0), counts_ - 1);
  };
  Physics::Sight sight;
  const glm::ivec3 first = cellOf(place - lamp.range), last = cellOf(place + lamp.range);
  for (int z = first.z; z <= last.z; ++z) {
    for (int y = first.y; y <= last.y; ++y) {
      for (int x = first.x; x <= last.x; ++x) {
        const Vec3 middle = MiddleOf({x, y, z});
        const float away = Distance(middle, place);
        if (1 - away / lamp.range < kFaint || (away > kCell && !sight.IsFree(place, middle))) continue;
        for (int layer = 0; layer < kLayers; ++layer) {
          const Vec3 at = middle + kUp * kCell * ((static_cast<float>(layer) + 0.5f) / kLayers - 0.5f);
          const float near = std::max(1 - Distance(at, place) / lamp.range, 0.0f);
          const int row = (z * counts_.y + y) * kLayers + layer;
          cells_[static_cast<std::size_t>(row * counts_.x + x)] += Vec4(light * near * near, 0);
        }
      }
    }
  }
}

// Interpolates between cells, as a graphics card does.
Vec3 LightGrid::LightAt(Vec3 place) const {
  const glm::ivec3 parts{1, kLayers, 1}, counts = counts_ * parts;
  const Vec3 at = (place - from_) / kCell * Vec3(parts) - 0.5f, first = glm::floor(at), share = at - first;
  Vec3 light(0);
  for (int corner = 0; corner < 8; ++corner) {
    const glm::ivec3 step{corner & 1, corner >> 1 & 1, corner >> 2}, cell = glm::ivec3(first) + step;
    if (glm::clamp(cell, glm::ivec3(0), counts - 1) != cell) continue;
    const Vec3 near = glm::mix(1.0f - share, share, Vec3(step));
    const int index = (cell.z * counts.y + cell.y) * counts.x + cell.x;
    light += Vec3(cells_[static_cast<std::size_t>(index)]) * (near.x * near.y * near.z);
  }
  return light;
}

void LightGrid::Set(const GpuProgram& program, int unit) const {
  shade_.Set(program, unit + 1);
  if (counts_.x == 0) return;
  light_.Use(unit);
  program.Set("gridFrom", from_);
  program.Set("gridSize", Vec3(counts_) * kCell);
}
