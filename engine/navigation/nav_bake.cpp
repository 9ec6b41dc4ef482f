#include "engine/navigation/nav_bake.h"

#include "engine/base/log.h"
#include "engine/navigation/nav_figure.h"

namespace {

constexpr float kCell = 0.2f, kCellHeight = 0.05f;  // metres
constexpr int kMostCells = 16'000'000;
constexpr float kHighest = 400;         // metres; the library's cells can't hold more
constexpr float kOutlineError = 1.3f;   // cells by which outlines may be simplified
constexpr int kLongestEdge = 60;        // cells
constexpr float kHeightSamples = 0.6f;  // metres between the points at which slopes are measured
constexpr int kCorners = 6;             // of a polygon, at most
// In cells. Regions smaller than this are removed, or merged with others.
constexpr int kSmallestGround = 4, kMergedGround = 400;

// Smart pointers for the library's structures.
template <class T, void (*free)(T*)>
struct FreeWith {
  void operator()(T* what) const { free(what); }
};
template <class T, void (*free)(T*)>
using Owned = std::unique_ptr<T, FreeWith<T, free>>;
using Columns = Owned<rcHeightfield, rcFreeHeightField>;
using Ground = Owned<rcCompactHeightfield, rcFreeCompactHeightfield>;
using Outlines = Owned<rcContourSet, rcFreeContourSet>;

struct Bounds {
  Vec3 low{kInfinity}, high{-kInfinity};
};

// A block, and where vertical lines enter and leave it.
struct Solid {
  Vec3 centre, half, up;  // `up`: the world's up direction in the block's own axes
  Quat inverse;
  std::uint8_t area;
  Bounds bounds;

  explicit Solid(const NavBlock& block)
      : centre(block.centre),
        half(block.size * 0.5f),
        up(glm::conjugate(block.rotation) * kUp),
        inverse(glm::conjugate(block.rotation)),
        area(static_cast<std::uint8_t>(block.area + 1)) {
    WidenByHalfACell();
    const glm::mat3 axes = glm::mat3_cast(block.rotation);
    const Vec3 reach = glm::abs(axes[0]) * half.x + glm::abs(axes[1]) * half.y + glm::abs(axes[2]) * half.z;
    bounds = {centre - reach, centre + reach};
  }

  struct Span {
    float low, high;
    bool steep;
  };
  std::optional<Span> At(float x, float z) const {
    const Vec3 start = inverse * Vec3(x - centre.x, 0, z - centre.z);
    float low = -kInfinity, high = kInfinity;
    int topAxis = 1;
    for (int axis = 0; axis < 3; ++axis) {
      if (std::abs(up[axis]) < 1e-6f) {
        if (std::abs(start[axis]) > half[axis]) return {};
        continue;
      }
      const float one = (-half[axis] - start[axis]) / up[axis], other = (half[axis] - start[axis]) / up[axis];
      low = std::max(low, std::min(one, other));
      if (std::max(one, other) < high) high = std::max(one, other), topAxis = axis;
    }
    if (low >= high) return {};
    static const float kFlatEnough = std::cos(glm::radians(NavFigure::kSteepest)) - 1e-4f;
    return Span{centre.y + low, centre.y + high, std::abs(up[topAxis]) < kFlatEnough};
  }

 private:
  // The vertical lines go through the middle of each cell. Without this, they would miss a thin wall between
  // two of them. The axis that points up most keeps its size, so that the ground keeps its height.
  void WidenByHalfACell() {
    const Vec3 steepness = glm::abs(up);
    const float most = std::max({steepness.x, steepness.y, steepness.z});
    for (int axis = 0; axis < 3; ++axis) {
      if (steepness[axis] == most) continue;
      half[axis] += 0.49f * kCell * std::sqrt(std::max(0.0f, 1 - steepness[axis] * steepness[axis]));
    }
  }
};

Bounds BoundsOf(const std::vector<Solid>& solids) {
  Bounds all;
  for (const Solid& solid : solids) {
    all.low = glm::min(all.low, solid.bounds.low);
    all.high = glm::max(all.high, solid.bounds.high);
  }
  // Cells start at whole multiples of their size, so that level ground keeps its exact height.
  const Vec3 cell{kCell, kCellHeight, kCell};
  return {glm::floor(all.low / cell) * cell, all.high + Vec3(kCell, NavFigure::kHeight, kCell)};
}

struct ColumnSpan {
  int column;
  std::uint16_t low, high;
  std::uint8_t area;
};

// Fills the grid with the blocks. In each column, higher ones are added last, because their tops decide where
// characters can walk.
void FillColumns(rcContext& context, rcHeightfield& columns, const std::vector<Solid>& solids) {
  const Vec3 origin{columns.bmin[0], columns.bmin[1], columns.bmin[2]};
  const auto height = [&](float y) {
    return static_cast<std::uint16_t>(
        std::clamp<long>(std::lround((y - origin.y) / kCellHeight), 0, RC_SPAN_MAX_HEIGHT));
  };
  std::vector<ColumnSpan> row;
  for (int z = 0; z < columns.height; ++z) {
    const float middle = origin.z + (static_cast<float>(z) + 0.5f) * kCell;
    row.clear();
    for (const Solid& solid : solids) {
      if (middle < solid.bounds.low.z || middle > solid.bounds.high.z) continue;
      const int first = std::max(0, static_cast<int>((solid.bounds.low.x - origin.x) / kCell - 0.5f));
      const int last =
          std::min(columns.width - 1, static_cast<int>((solid.bounds.high.x - origin.x) / kCell + 0.5f));
      for (int x = first; x <= last; ++x) {
        const auto span = solid.At(origin.x + (static_cast<float>(x) + 0.5f) * kCell, middle);
        if (!span) continue;
        const std::uint16_t low = height(span->low);
        const std::uint16_t high = std::max<std::uint16_t>(height(span->high), low + 1);
        row.push_back({x, low, high, span->steep ? std::uint8_t{RC_NULL_AREA} : solid.area});
      }
    }
    std::sort(row.begin(), row.end(), [](const ColumnSpan& a, const ColumnSpan& b) {
      return std::tie(a.column, a.high, a.area) < std::tie(b.column, b.high, b.area);
    });
    for (const ColumnSpan& span : row)
      rcAddSpan(&context, columns, span.column, z, span.low, span.high, span.area, 0);
  }
}

int Cells(float metres, float cell) {
  return static_cast<int>(std::lround(metres / cell));
}

Ground FindGround(rcContext& context, rcHeightfield& columns) {
  const int height = Cells(NavFigure::kHeight, kCellHeight), step = Cells(NavFigure::kStep, kCellHeight);
  Ground ground(rcAllocCompactHeightfield());
  rcFilterWalkableLowHeightSpans(&context, height, columns);
  const bool done = rcBuildCompactHeightfield(&context, height, step, columns, *ground) &&
                    rcErodeWalkableArea(&context, Cells(NavFigure::kRadius, kCell), *ground) &&
                    rcBuildDistanceField(&context, *ground) &&
                    rcBuildRegions(&context, *ground, 0, kSmallestGround, kMergedGround);
  return done ? std::move(ground) : nullptr;
}

NavPolygons FindPolygons(rcContext& context, const rcCompactHeightfield& ground) {
  const Outlines outlines(rcAllocContourSet());
  NavPolygons made{decltype(NavPolygons::flat)(rcAllocPolyMesh()),
                   decltype(NavPolygons::heights)(rcAllocPolyMeshDetail())};
  const bool done =
      rcBuildContours(&context, const_cast<rcCompactHeightfield&>(ground), kOutlineError, kLongestEdge,
                      *outlines) &&
      rcBuildPolyMesh(&context, *outlines, kCorners, *made.flat) &&
      rcBuildPolyMeshDetail(&context, *made.flat, ground, kHeightSamples, kCellHeight, *made.heights);
  if (!done) return {};
  for (int i = 0; i < made.flat->npolys; ++i) {
    std::uint8_t& area = made.flat->areas[i];
    --area;  // for the library, 0 means that nobody can walk there
    made.flat->flags[i] = static_cast<std::uint16_t>(1u << area);
  }
  // The library raises the points that it adds by one cell.
  for (int i = 0; i < made.heights->nverts; ++i) made.heights->verts[i * 3 + 1] -= kCellHeight;
  return made;
}

}

NavPolygons BakePolygons(const std::vector<NavBlock>& blocks) {
  if (blocks.empty()) return {};
  const std::vector<Solid> solids(blocks.begin(), blocks.end());
  const Bounds bounds = BoundsOf(solids);
  int width = 0, depth = 0;
  rcCalcGridSize(&bounds.low.x, &bounds.high.x, kCell, &width, &depth);
  if (width <= 0 || depth <= 0 || width > kMostCells / depth || bounds.high.y - bounds.low.y > kHighest) {
    Log::Error("These blocks are too far apart for a navigation mesh.");
    return {};
  }
  rcContext context(false);
  const Columns columns(rcAllocHeightfield());
  if (!rcCreateHeightfield(&context, *columns, width, depth, &bounds.low.x, &bounds.high.x, kCell,
                           kCellHeight))
    return {};
  FillColumns(context, *columns, solids);
  const Ground ground = FindGround(context, *columns);
  return ground ? FindPolygons(context, *ground) : NavPolygons{};
}
