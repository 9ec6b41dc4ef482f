// Measures a frame of the engine's core. It may take at most one and a half times as long as a plain loop of
// virtual calls, and must not allocate memory.
#include <benchmark/benchmark.h>

#include "bench/allocations.h"
#include "engine/scene/find.h"
#include "engine/scene/frame.h"

namespace {

constexpr int kComponents = 10'000, kWithEachFrame = 1'000;
constexpr int kRounds = 100;  // timed together, because a single one is too short to measure

class Idle : public Component {};

class Busy : public Component {
 public:
  int frames = 0;

 private:
  void EachFrame() override { ++frames; }
};

struct Plain {
  virtual ~Plain() = default;
  virtual void EachFrame() = 0;
  int frames = 0;
};
struct Counting : Plain {
  void EachFrame() override { ++frames; }
};
struct Doubling : Plain {  // without a second class, the compiler would avoid the virtual call
  void EachFrame() override { frames += 2; }
};

double SecondsOfRounds(const std::function<void()>& work) {
  const auto start = std::chrono::steady_clock::now();
  for (int round = 0; round < kRounds; ++round) work();
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

// Alternates between both, and only the fastest rounds count, so that other programs don't matter.
void FrameOfTenThousandComponents(benchmark::State& state) {
  std::vector<std::unique_ptr<Plain>> objects;
  objects.push_back(std::make_unique<Doubling>());
  SceneObject& root = Create("root");
  for (int i = 0; i < kComponents; ++i) {
    SceneObject& object = root.AddChild("object");
    if (i % (kComponents / kWithEachFrame) == 0) {
      object.Add<Busy>();
      objects.push_back(std::make_unique<Counting>());
    } else {
      object.Add<Idle>();
    }
  }
  const auto runFrame = [] { Frame::Run(Frame::kPhysicsStep); };
  const auto runPlainLoop = [&] {
    for (const auto& object : objects) object->EachFrame();
    benchmark::ClobberMemory();
  };
  runFrame();

  const std::int64_t before = allocations;
  double plain = std::numeric_limits<double>::infinity(), frames = plain;
  for (auto _ : state) {
    plain = std::min(plain, SecondsOfRounds(runPlainLoop));
    const double seconds = SecondsOfRounds(runFrame);
    frames = std::min(frames, seconds);
    state.SetIterationTime(seconds / kRounds);
  }
  const std::int64_t allocated = allocations - before;
  DestroyNow(&root);
  runFrame();
  state.counters["times_plain_loop"] = frames / plain;
  state.counters["allocations"] = static_cast<double>(allocated);
}
BENCHMARK(FrameOfTenThousandComponents)
    ->UseManualTime()
    ->MinTime(0.02)  // of single frames; all rounds together take a few seconds
    ->Unit(benchmark::kMicrosecond);

}

BENCHMARK_MAIN();
