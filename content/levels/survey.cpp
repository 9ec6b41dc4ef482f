#include "content/levels/survey.h"

#include "engine/navigation/nav_mesh.h"
#include "engine/physics/casts.h"

namespace {

constexpr float kStep = 0.5f, kCoarse = 1.5f;  // distance between examined places, in metres
constexpr float kSide = 32, kTop = 30;  // how far levels extend from their middle, sideways and upwards
constexpr float kClimb = 0.6f;          // highest step between neighbouring places
// How far players jump down, and the highest parapet that they jump over.
constexpr float kLeap = 2, kParapet = 1.3f;
constexpr float kPivot = 0.95f, kEyes = 1.5f;  // height of a figure's pivot and eyes above the ground
constexpr float kChest = 0.9f;                 // anything that hides a figure up to this height is cover
constexpr float kSlit = 0.3f;                  // half the width of gaps that are too narrow to see through
constexpr float kNest = 6;                     // radius of the area that counts as a sniper's position
constexpr float kInTheWay = 1.6f;              // a player blocks a passage within this radius
constexpr float kNiche = 8;                    // square metres; smaller dead ends aren't traps

std::pair<int, int> ColumnOf(Vec3 at) {
  return {static_cast<int>(std::lround(at.x / kStep)), static_cast<int>(std::lround(at.z / kStep))};
}

bool IsGround(const CastHit& hit) {
  // `kAbove` is less than the thickness of floors. Otherwise, the blocks below a floor would count as ground.
  constexpr float kAbove = 0.19f, kBeside = 0.05f;
  if (hit.collider->castsOnly) return false;
  const auto ground = NearestOnMesh(hit.point, kAbove, kWalkedOn);
  return ground && std::hypot(ground->position.x - hit.point.x, ground->position.z - hit.point.z) < kBeside;
}

bool SeeEachOther(Vec3 one, Vec3 other) {
  static std::vector<CastHit> hits;
  Physics::AllOnSphere(one + kUp * kEyes, kSlit, other - one, Distance(one, other), hits);
  return std::all_of(hits.begin(), hits.end(),
                     [](const CastHit& hit) { return IsSeenThrough(*hit.collider); });
}

bool IsFrom(Vec3 nest, const Survey::View& view) {
  return Distance(view.from, nest) < kNest || Distance(view.to, nest) < kNest;
}

bool HasCover(Vec3 place, float within) {
  constexpr int kWays = 24;
  for (int i = 0; i < kWays; ++i) {
    const Vec3 way = Euler(0, 360.0f * static_cast<float>(i) / kWays, 0) * kForward;
    if (Physics::Ray(place + kUp * kChest, way, within, {.surfaces = false})) return true;
  }
  return false;
}

// True if there is a level ceiling above the place. The space below ramps and stairs is ignored: it gets
// lower and lower, and isn't a passage.
bool HasLowCeiling(Vec3 place, float metres) {
  constexpr float kAboveGround = 0.1f, kLevel = -0.99f;
  static std::vector<CastHit> hits;
  Physics::AllOnRay(place + kUp * kAboveGround, kUp, metres - kAboveGround, hits, {.surfaces = false});
  return std::any_of(hits.begin(), hits.end(),
                     [](const CastHit& hit) { return !hit.collider->castsOnly && hit.normal.y < kLevel; });
}

}

bool IsSeenThrough(const Collider& collider) {
  const std::string& tag = collider.Owner().tag;
  return collider.castsOnly || tag == "Glass" || tag.starts_with("Destructible");
}

Survey::Survey(const Level& level) {
  if (level.spawns.empty()) return;
  FindPlaces(level);
  if (places_.empty()) {
    cutOff_.clear();  // here, only the first spawn point is misplaced, not the whole level
    return;
  }
  for (int i = 0; i < std::ssize(places_); ++i) {
    for (const Vec3 side : {kForward, -kForward, kRight, -kRight}) Connect(i, side);
  }
  for (const LevelLink& link : level.links) Connect(link);
  for (const LevelSpawn& spawn : level.spawns) starts_.push_back(Nearest(spawn.at - kUp * kPivot));
}

void Survey::FindPlaces(const Level& level) {
  const Vec3 start = level.spawns.front().at - kUp * kPivot;
  std::vector<CastHit> hits;
  for (float x = -kSide; x <= kSide; x += kStep) {
    for (float z = -kSide; z <= kSide; z += kStep) {
      Physics::AllOnRay({x, kTop, z}, -kUp, 2 * kTop, hits, {.surfaces = false});
      for (const CastHit& hit : hits) {
        if (!IsGround(hit)) continue;
        if (!CanWalk(start, hit.point, kWalkedOn)) {
          cutOff_.push_back(hit.point);
          continue;
        }
        columns_[ColumnOf(hit.point)].push_back(static_cast<int>(places_.size()));
        places_.push_back({hit.point, {}});
      }
    }
  }
}

// Connects a place with its neighbour: by walking, or by jumping down over a parapet.
void Survey::Connect(int place, Vec3 side) {
  const Vec3 at = places_[place].at;
  const auto connect = [&](float away, auto&& leadsTo) {
    const auto column = columns_.find(ColumnOf(at + side * away));
    if (column == columns_.end()) return false;
    const auto next = std::find_if(column->second.begin(), column->second.end(),
                                   [&](int other) { return leadsTo(places_[other].at); });
    if (next != column->second.end()) places_[*next].before.push_back(place);
    return next != column->second.end();
  };
  if (connect(kStep, [&](Vec3 next) { return std::abs(next.y - at.y) < kClimb; })) return;
  const Vec3 over = at + kUp * kParapet;
  const CastFilter bodies{.surfaces = false};
  for (float away = 2 * kStep; away <= kLeap && !Physics::Ray(over, side, away, bodies); away += kStep) {
    const Vec3 edge = over + side * away;
    const auto ground = Physics::Ray(edge, -kUp, 2 * kTop, bodies);
    if (ground && connect(away, [&](Vec3 next) { return Distance(next, ground->point) < kStep; })) return;
  }
}

void Survey::Connect(const LevelLink& link) {
  const int from = Nearest(link.from), to = Nearest(link.to);
  places_[to].before.push_back(from);
  if (link.bothWays) places_[from].before.push_back(to);
}

int Survey::Nearest(Vec3 at) const {
  const auto nearest = std::min_element(places_.begin(), places_.end(), [&](const Place& a, const Place& b) {
    return Distance(a.at, at) < Distance(b.at, at);
  });
  return static_cast<int>(nearest - places_.begin());
}

int Survey::Farthest(Vec3 from) const {
  return *std::max_element(starts_.begin(), starts_.end(), [&](int a, int b) {
    return Distance(places_[a].at, from) < Distance(places_[b].at, from);
  });
}

std::vector<Vec3> Survey::Grid(float step) const {
  const int every = static_cast<int>(std::lround(step / kStep));
  std::vector<Vec3> grid;
  for (const auto& [column, places] : columns_) {
    if (column.first % every != 0 || column.second % every != 0) continue;
    for (const int place : places) grid.push_back(places_[place].at);
  }
  return grid;
}

std::vector<Survey::View> Survey::ViewsBeyond(float metres) const {
  const std::vector<Vec3> places = Grid(kCoarse);
  std::vector<View> views;
  for (std::size_t i = 0; i < places.size(); ++i) {
    for (std::size_t k = 0; k < i; ++k) {
      if (Distance(places[i], places[k]) > metres && SeeEachOther(places[i], places[k]))
        views.push_back({places[i], places[k]});
    }
  }
  Vec3 nest(0);
  std::ptrdiff_t most = 0;
  for (const Vec3 place : places) {
    const auto seen =
        std::count_if(views.begin(), views.end(), [&](const View& view) { return IsFrom(place, view); });
    if (seen > most) most = seen, nest = place;
  }
  std::erase_if(views, [&](const View& view) { return IsFrom(nest, view); });
  return views;
}

std::vector<Vec3> Survey::WithoutCoverWithin(float metres) const {
  std::vector<Vec3> open = Grid(kCoarse);
  std::erase_if(open, [&](Vec3 place) { return HasCover(place, metres); });
  return open;
}

std::vector<Vec3> Survey::BelowCeilingsLowerThan(float metres) const {
  std::vector<Vec3> low = Grid(kStep);
  std::erase_if(low, [&](Vec3 place) { return !HasLowCeiling(place, metres); });
  return low;
}

// Counts the places from which players can reach the goal without passing the gate.
int Survey::CountWaysTo(int goal, Vec3 gate, std::vector<char>& seen) const {
  std::vector<int> open{goal};
  seen[goal] = true;
  int count = 0;
  while (!open.empty()) {
    const Place& place = places_[open.back()];
    open.pop_back();
    ++count;
    for (const int before : place.before) {
      if (seen[before] || Distance(places_[before].at, gate) < kInTheWay) continue;
      seen[before] = true;
      open.push_back(before);
    }
  }
  return count;
}

std::vector<Vec3> Survey::WithOneWayOut() const {
  std::vector<Vec3> traps;
  for (const Vec3 gate : Grid(kCoarse)) {
    if (!HasCover(gate, kInTheWay)) continue;  // in the open, players can walk around the gate
    std::vector<char> seen(places_.size());
    CountWaysTo(Farthest(gate), gate, seen);
    for (int i = 0; i < std::ssize(places_); ++i) {
      if (seen[i] || Distance(places_[i].at, gate) < kInTheWay) continue;
      if (static_cast<float>(CountWaysTo(i, gate, seen)) * kStep * kStep > kNiche)
        traps.push_back(places_[i].at);
    }
  }
  return traps;
}
