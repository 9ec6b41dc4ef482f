// Measures how long it takes to load an arena, compared with baking its navigation mesh alone. Also checks
// whether seven walkers get stuck in it within five minutes.
#include <cstdio>

#include "bench/compare.h"
#include "bench/length.h"
#include "content/content.h"
#include "content/match/maps.h"
#include "engine/base/random.h"
#include "engine/level/build_level.h"
#include "engine/navigation/nav_agent.h"
#include "engine/physics/colliders.h"
#include "engine/picture/light.h"
#include "engine/scene/find.h"
#include "engine/scene/frame.h"
#include "engine/storage/stores.h"
#include "engine/window/window.h"
#include "engine/window/world/light_grid.h"
#include "engine/world.h"

namespace {

const int kTimes = Times(5);  // the fastest one counts
constexpr int kWalkers = 7;
// At full length, 15000 frames of 0.02 seconds make the 300 seconds, or five minutes, that are
// named in the output.
const int kFrames = Times(15000), kSamples = Times(3000);
constexpr float kStep = 0.02f, kStuckSeconds = 3;
constexpr float kSpot = 0.5f, kSquare = 5.5f, kHalfSide = 30;  // metres
constexpr float kPivot = 0.95f;                                // above the ground

// The obstacles from which the level bakes its mesh.
std::vector<NavBlock> Obstacles(const Level& plan) {
  std::vector<NavBlock> blocks;
  for (const LevelBlock& block : plan.blocks) {
    if (!block.castsOnly) blocks.push_back({block.at, block.size, Euler(block.turn), block.area});
  }
  for (const BoxCollider* box : FindAll<BoxCollider>()) {
    const SceneObject& object = box->Owner();
    // The plan's own blocks were added above, so boxes under "Blocks" are left out here to avoid
    // counting them twice. The parent is read without a check: a box collider at the root of the
    // scene would break this.
    const bool isBlock = object.Parent()->name == "Blocks";
    if (!isBlock && !box->trigger && !box->castsOnly && !box->Body())
      blocks.push_back({object.ToWorld(box->centre), box->size, object.Rotation(), -1});
  }
  return blocks;
}

std::vector<const Light*> Lamps() {
  std::vector<const Light*> lamps;
  for (const Light* light : FindAll<Light>()) {
    if (light->kind != Light::Kind::Sun) lamps.push_back(light);
  }
  return lamps;
}

// Keeps the level loaded while measuring the rest: otherwise, baking the mesh alone could reuse freed memory
// and seem cheaper.
void ReportLoading(const std::string& level) {
  double load = kInfinity, bake = kInfinity, light = kInfinity;
  for (int i = 0; i < kTimes; ++i) {
    // Each round builds a new level and destroys it at the end. Otherwise FindAll would also
    // return the colliders and lamps of earlier rounds, and the later rounds would have more to
    // do.
    SceneObject& scene = Create("Level");
    PlacedLevel placed;
    load = std::min(load, SecondsOf([&] { placed = BuildLevel(scene, level); }));
    const std::vector<NavBlock> blocks = Obstacles(placed.plan);
    // The obstacles are collected before the clock starts, so this time covers adding the mesh and
    // baking it, without the search for colliders.
    bake = std::min(bake, SecondsOf([&] { scene.Add<NavMesh>().Bake(blocks); }));
    light = std::min(light, SecondsOf([] { LightGrid().Follow(Lamps()); }));
    DestroyNow(&scene);
  }
  std::printf("%s loads in %.0f ms and %.0f ms for its lamps\n", level.c_str(), 1000 * load, 1000 * light);
  // These are the fastest times, each from whichever round had it. With 12 ms for loading, 3 ms
  // for the lamps and 10 ms for baking, the ratio is 1.5, the last number given here.
  Compare(level + ": loading, relative to baking its mesh", (load + light) / bake, 0, 1.5);
}

// Picks a random point in a square of 60 by 60 metres, up to 5 metres high, and moves it to the
// nearest walkable ground. Returns nothing if there is none within kSquare, so callers must expect
// a miss.
std::optional<Vec3> AnyGround(Random& random) {
  const auto place = [&] { return random.Between(-kHalfSide, kHalfSide); };
  const auto ground = NearestOnMesh({place(), random.Between(0.0f, 5.0f), place()}, kSquare, kWalkedOn);
  return ground ? std::optional(ground->position) : std::nullopt;
}

struct Walker {
  NavAgent* agent = nullptr;
  Vec3 spot{0};
  float seconds = 0;  // spent at this spot
};

using Square = std::pair<int, int>;
Square SquareAt(Vec3 place) {
  // Rounds down instead of cutting off the fraction. An x of -1 gives square -1 and an x of 1
  // gives square 0; a plain cast would put both into square 0.
  return {static_cast<int>(std::floor(place.x / kSquare)), static_cast<int>(std::floor(place.z / kSquare))};
}

void ReportWalks(const std::string& level) {
  SceneObject& scene = Create("Level");
  const PlacedLevel placed = BuildLevel(scene, level);
  // A fixed seed, so that each run draws the same series of numbers.
  Random random(1);
  std::vector<Walker> walkers;
  for (int i = 0; i < kWalkers; ++i) {
    SceneObject& figure = scene.AddChild("Walker");
    // Lowers the figure from the pivot's height to the ground. The plan needs at least as many
    // spawns as there are walkers, since the index isn't checked.
    figure.SetPosition(placed.plan.spawns[static_cast<std::size_t>(i)].at - kUp * kPivot);
    walkers.push_back({&figure.Add<NavAgent>()});
    walkers.back().agent->areas = kWalkedOn;
  }
  std::set<Square> all, visited;
  // The reachable squares are found by sampling, so a small one can be missed. Line for line, this
  // also uses up the random numbers before the walk begins.
  for (int i = 0; i < kSamples; ++i) {
    if (const auto ground = AnyGround(random)) all.insert(SquareAt(*ground));
  }
  int stuck = 0;
  for (int frame = 0; frame < kFrames; ++frame) {
    for (Walker& walker : walkers) {
      const Vec3 place = walker.agent->Owner().Position();
      visited.insert(SquareAt(place));
      // The spot only moves once the walker is more than half a metre away from it, so trembling
      // in place doesn't reset the time. A walker that stays put is counted again about every
      // three seconds.
      if (Distance(place, walker.spot) > kSpot) walker.spot = place, walker.seconds = 0;
      walker.seconds += kStep;
      if (walker.seconds > kStuckSeconds) ++stuck, walker.seconds = 0;
      // A new goal is chosen only after the last path has ended. If AnyGround finds nothing, the
      // walker waits for the next frame while its time keeps running.
      if (walker.agent->HasPath()) continue;
      if (const auto goal = AnyGround(random)) walker.agent->SetDestination(*goal);
    }
    Frame::Run(kStep);
  }
  // Removes squares that the sampling missed, so the visited ones can't outnumber the total.
  std::erase_if(visited, [&](const Square& square) { return !all.contains(square); });
  std::printf("%s: %d walkers visit %zu of %zu squares in five minutes\n", level.c_str(), kWalkers,
              visited.size(), all.size());
  Compare(level + ": times that a walker gets stuck", stuck, 0, 0);
  DestroyNow(&scene);
}

}

int main() {
  Stores::OpenInMemory();
  Resources::AddFileKinds();
  StartWorld();
  RegisterContent();
  for (const MatchMap& map : MatchMaps()) ReportWalks(map.level);
  try {
    // The walks above need no window, so their results are printed even if this throws.
    const auto window = Window::Open({320, 180});
    for (const MatchMap& map : MatchMaps()) ReportLoading(map.level);
  } catch (const std::runtime_error& failure) {
    std::printf("no window, and no light: %s\n", failure.what());
    return 1;
  }
}
