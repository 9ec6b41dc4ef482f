// Measures 100 rays among 400 blocks and 8 moving figures, compared with figures at rest, and the memory that
// a steady frame of the physics needs.
#include <cstdio>

#include "bench/allocations.h"
#include "bench/compare.h"
#include "bench/length.h"
#include "engine/base/random.h"
#include "engine/physics/ball_joint.h"
#include "engine/physics/casts.h"
#include "engine/physics/character_mover.h"
#include "engine/scene/find.h"
#include "engine/scene/frame.h"
#include "engine/storage/resources.h"
#include "engine/world.h"

namespace {

// Each figure has kBones boxes, so the rays meet 96 of them besides the blocks.
constexpr int kBlocks = 400, kFigures = 8, kBones = 12, kRays = 100;
const int kFrames = Times(3000);
constexpr float kHalfSide = 40;

Vec3 Anywhere(Random& random, float height) {
  return {random.Between(-kHalfSide, kHalfSide), height, random.Between(-kHalfSide, kHalfSide)};
}

void AddBlocks(Random& random) {
  Create("Ground").Add<BoxCollider>().size = {2 * kHalfSide, 0.1f, 2 * kHalfSide};
  // Starts at 1 because the ground counts as the first of the 400.
  for (int i = 1; i < kBlocks; ++i) {
    SceneObject& block = Create("Block");
    block.SetPose(Anywhere(random, 1), AngleAxis(random.Between(0.0f, 360.0f), kUp));
    block.Add<BoxCollider>().size = {random.Between(0.5f, 3.0f), 2, random.Between(0.5f, 3.0f)};
  }
}

// Builds a mover with a large trigger sphere and a chain of bones below it, so moving the figure
// carries 14 colliders or movers along.
SceneObject& AddFigure(Random& random) {
  SceneObject& figure = Create("Figure");
  figure.layer = Physics::Layer("Movers");
  figure.SetPosition(Anywhere(random, 1));
  figure.Add<CharacterMover>();
  auto& view = figure.AddChild("View").Add<SphereCollider>();
  view.trigger = true;
  view.radius = 15;
  SceneObject* bone = &figure;
  for (int i = 0; i < kBones; ++i) {
    // Each bone becomes the child of the one before, so the offsets add up: the twelfth is 1.2
    // above the figure's origin.
    bone = &bone->AddChild("Bone");
    bone->layer = Physics::Layer("HitBox");
    bone->SetLocalPosition({0, 0.1f, 0});
    bone->Add<BoxCollider>().size = {0.3f, 0.1f, 0.2f};
    bone->Add<RigidBody>().kinematic = true;
  }
  return figure;
}

// Seconds for the rays of all frames.
double CastRays(const std::vector<SceneObject*>& figures, bool moving) {
  // A new generator with the same seed makes each call cast the same rays, so resting and moving
  // figures face equal work.
  Random random(2);
  int hits = 0;
  const auto start = std::chrono::steady_clock::now();
  for (int frame = 0; frame < kFrames; ++frame) {
    if (moving) {
      // Steps back and forth by 0.1, so the figures stay near where they were placed. The clock is
      // already running, so the moves count as well.
      for (SceneObject* figure : figures) figure->Move({0, 0, frame % 2 ? 0.1f : -0.1f});
    }
    for (int i = 0; i < kRays; ++i) {
      const Vec3 from = Anywhere(random, 1.5f);
      hits += Physics::Ray(from, Anywhere(random, 1) - from, 100).has_value();
    }
  }
  const double seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
  // Shows when the rays measured nothing useful, and gives the results of the rays a use.
  if (hits == 0) std::puts("no ray has hit anything");
  return seconds;
}

// Walks 50 frames one way and 50 back, while a small step down in each frame presses the figures
// to the ground. Then runs one step of the physics.
void PlayFrame(const std::vector<SceneObject*>& figures, int frame) {
  for (SceneObject* figure : figures)
    figure->Get<CharacterMover>()->Move({0, -0.1f, frame % 100 < 50 ? 0.1f : -0.1f});
  Frame::Run(Frame::kPhysicsStep);
}

}

int main() {
  Resources::AddFileKinds();
  StartWorld();
  Random random(1);
  AddBlocks(random);
  std::vector<SceneObject*> figures;
  for (int i = 0; i < kFigures; ++i) figures.push_back(&AddFigure(random));

  // The result is dropped: this call only warms up, so that the next one, at rest, doesn't bear
  // the cost of first use.
  CastRays(figures, true);
  const double atRest = CastRays(figures, false), moving = CastRays(figures, true);
  std::printf("100 rays among figures that moved take %.0f us\n", moving / kFrames * 1e6);
  Compare("rays among figures that moved, relative to figures at rest", moving / atRest, 0, 2);

  SceneObject& ball = Create("Ball");
  ball.SetPosition({0, 3, 0});
  ball.Add<SphereCollider>();
  ball.Add<RigidBody>().sleepThreshold = 0;
  // Buffers may still grow in these frames, so they come before the counter is read. The measured
  // frames repeat the same walk from frame 0.
  for (int frame = 0; frame < 500; ++frame) PlayFrame(figures, frame);
  const std::int64_t before = allocations;
  const auto start = std::chrono::steady_clock::now();
  for (int frame = 0; frame < 500; ++frame) PlayFrame(figures, frame);
  const double seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
  // Taken before printing, so that allocations made by printf can't be counted.
  const std::int64_t allocated = allocations - before;
  std::printf("a frame with 8 walking figures and a ball takes %.0f us\n", seconds / 500 * 1e6);
  Compare("allocations in 500 frames with walking figures", static_cast<double>(allocated), 0, 0);
}
