// Compares agents that follow moving goals with agents that plan a new path in every frame.
#include <cstdio>

#include "bench/compare.h"
#include "bench/length.h"
#include "engine/base/random.h"
#include "engine/navigation/nav_agent.h"
#include "engine/scene/find.h"
#include "engine/scene/frame.h"
#include "engine/storage/resources.h"
#include "engine/world.h"

namespace {

// Times how long frames take while agents chase goals on a circle across one randomly built level.
// Follow runs three times on the same agents: the first time is dropped, the second keeps the
// goals on a steady circle, and the third shifts them by a metre in every other frame. Compare
// gets the ratio of the last two times, so the level and agents are the same on both sides.
constexpr int kAgents = 20, kBlocks = 400;
const int kFrames = Times(3000);
constexpr float kHalfSide = 40;

void BakeLevel(Random& random) {
  std::vector<NavBlock> blocks{{.centre = {0, -0.5f, 0}, .size = {2 * kHalfSide, 1, 2 * kHalfSide}}};
  // The floor already counts as one block, so this adds 399 obstacles.
  while (blocks.size() < kBlocks) {
    const auto place = [&] { return random.Between(-kHalfSide, kHalfSide); };
    const auto side = [&] { return random.Between(0.5f, 3.0f); };
    blocks.push_back({.centre = {place(), 1, place()}, .size = {side(), 2, side()}, .area = -1});
  }
  Create("Level").Add<NavMesh>().Bake(blocks);
}

// Seconds for all frames. A goal that jumps back and forth by a metre needs a new path each time.
double Follow(std::vector<NavAgent*>& agents, float jump) {
  const auto start = std::chrono::steady_clock::now();
  for (int frame = 0; frame < kFrames; ++frame) {
    for (std::size_t i = 0; i < agents.size(); ++i) {
      // A goal turns by 0.002 radians a frame, about 0.05 along a circle of radius 25. Adding i
      // starts each agent's goal at a different angle.
      const float angle = 0.002f * static_cast<float>(frame) + static_cast<float>(i);
      const float distance = 25 + (frame % 2 ? jump : 0);
      agents[i]->SetDestination({distance * std::cos(angle), 0, distance * std::sin(angle)});
    }
    Frame::Run(Frame::kPhysicsStep);
  }
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

}

int main() {
  Resources::AddFileKinds();
  StartWorld();
  Random random(1);
  BakeLevel(random);
  std::vector<NavAgent*> agents;
  for (int i = 0; i < kAgents; ++i) {
    SceneObject& figure = Create("Figure");
    figure.SetPosition(
        NearestOnMesh({random.Between(-30.0f, 30.0f), 0, random.Between(-30.0f, 30.0f)}, 10)->position);
    agents.push_back(&figure.Add<NavAgent>());
  }
  Follow(agents, 0);
  const double following = Follow(agents, 0), planning = Follow(agents, 1);
  std::printf("20 agents that follow moving goals take %.0f us a frame\n", following / kFrames * 1e6);
  Compare("following moving goals, relative to planning in every frame", following / planning, 0, 0.5);
}
